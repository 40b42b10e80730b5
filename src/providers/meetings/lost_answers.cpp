#include "providers/meetings/lost_answers.h"

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"

namespace providers {
namespace {

using Meeting = std::optional<data::MeetingResponse>;

constexpr kit::Duration patience = std::chrono::seconds(5);  // somebody has waited long already

// None when it has gone. What nobody can tell stays the failure that it was.
kit::Task<Meeting> presentMeeting(kit::Ref ref, QString meetingUuid, std::exception_ptr failure) {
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

// The call counts when the meeting is as it should have made it: the answer can be lost, and some
// services refuse to start a meeting that runs, or to end one that is over.
template <typename T, typename Done>
kit::Task<Meeting> outcome(kit::Ref ref, QString meetingUuid, kit::Task<T> call, Done isDone) {
  std::exception_ptr failure;
  try {
    if constexpr (std::is_void_v<T>) {
      co_await call;
      co_return std::nullopt;
    } else {
      co_return co_await call;
    }
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  auto now = co_await presentMeeting(ref, meetingUuid, failure);
  if (!isDone(now)) std::rethrow_exception(failure);
  co_return now;
}

}  // namespace

kit::Task<data::MeetingResponse> startedOrEnded(kit::Ref ref, QString meetingUuid, bool runs,
                                                kit::Task<data::MeetingResponse> call) {
  const auto isDone = [runs](const Meeting& now) {
    if (!now) return false;
    const auto status = data::MeetingModel::fromResponse(*now).status;
    return (status == data::MeetingStatus::started) == runs;
  };
  const auto now = co_await outcome(ref, meetingUuid, std::move(call), isDone);
  co_return *now;
}

kit::Task<> deleted(kit::Ref ref, QString meetingUuid, kit::Task<> call) {
  co_await outcome(ref, meetingUuid, std::move(call), [](const Meeting& now) { return !now; });
}

}  // namespace providers
