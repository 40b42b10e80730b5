#include "providers/meetings/running.h"

#include "core/errors/unanswered.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"

namespace providers {
namespace {

constexpr kit::Duration patience = std::chrono::seconds(5);  // somebody has waited long already

}  // namespace

kit::Task<data::MeetingResponse> startedOrEnded(kit::Ref ref, QString meetingUuid, bool runs,
                                                kit::Task<data::MeetingResponse> call) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  const auto clock = ref.read(kit::clockProvider);
  std::exception_ptr failure;
  try {
    co_return co_await call;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  if (!core::isRefusal(failure)) {
    try {
      const auto now =
          co_await kit::withTimeout(*clock, patience, repository->getMeetingById(meetingUuid));
      const auto status = data::MeetingModel::fromResponse(now).status;
      if ((status == data::MeetingStatus::started) == runs) co_return now;
    } catch (const std::exception&) {
      // Nobody knows yet.
    }
  }
  std::rethrow_exception(failure);
}

}  // namespace providers
