#include "providers/meetings/lost_answers.h"

#include "core/errors/cause.h"
#include "core/errors/unanswered.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"

namespace providers {
namespace {

using Meeting = std::optional<data::MeetingResponse>;

constexpr kit::Duration patience = std::chrono::seconds(5);  // somebody has waited long already

// None when it has gone. What nobody can tell stays the failure that it was.
kit::Task<Meeting> presentMeeting(kit::Ref ref, QString meetingUuid, std::exception_ptr failure) {
  if (core::isRefusal(failure)) std::rethrow_exception(failure);
  const auto repository = ref.read(data::meetingRepositoryProvider);
  try {
    co_return co_await kit::withTimeout(*ref.read(kit::clockProvider), patience,
                                        repository->getMeetingById(meetingUuid));
  } catch (const std::exception& error) {
    const auto* const refusal = core::causeOf<core::ApiException>(error);
    if (refusal && refusal->statusCode == 404) co_return std::nullopt;
  }
  std::rethrow_exception(failure);
}

}  // namespace

kit::Task<data::MeetingResponse> startedOrEnded(kit::Ref ref, QString meetingUuid, bool runs,
                                                kit::Task<data::MeetingResponse> call) {
  std::exception_ptr failure;
  try {
    co_return co_await call;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  const auto now = co_await presentMeeting(ref, meetingUuid, failure);
  const bool isRunning =
      now && data::MeetingModel::fromResponse(*now).status == data::MeetingStatus::started;
  if (!now || isRunning != runs) std::rethrow_exception(failure);
  co_return *now;
}

kit::Task<> deleted(kit::Ref ref, QString meetingUuid, kit::Task<> call) {
  std::exception_ptr failure;
  try {
    co_return co_await call;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  const auto now = co_await presentMeeting(ref, meetingUuid, failure);
  if (now) std::rethrow_exception(failure);
}

}  // namespace providers
