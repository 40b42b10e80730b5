#include "providers/recording/cloud_recording.h"

#include <algorithm>

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"
#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "providers/recording/record_control.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/recording_transition.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

using Service = std::shared_ptr<data::MeetingRepository>;
using Sign = std::shared_ptr<RecordingTransitionNotifier>;

// By the service's records; none when they cannot be read. One of an earlier session may never have
// been closed.
kit::Task<std::optional<bool>> isRecorded(Service service, QString meetingId) {
  try {
    const auto recordings = co_await service->listRecordings(meetingId);
    const auto sessions = co_await service->listSessions(meetingId);
    co_return std::ranges::any_of(recordings, [&](const data::Recording& one) {
      return one.isActive() && std::ranges::none_of(sessions, [&](const auto& session) {
               return session.id == one.sessionId && !session.isLive();
             });
    });
  } catch (const std::exception&) {
    co_return std::nullopt;
  }
}

// What the media room never tells shows for as long as the records say so or cannot be read.
kit::Task<> showUnreported(Sign sign, std::shared_ptr<kit::Clock> clock, Service service,
                           QString meetingId) {
  const auto shown = sign->begin(RecordingTransition::unreported);
  for (bool isThere = true; isThere;) {
    co_await kit::sleep(*clock, 30s);
    if (!shown.current()) co_return;
    isThere = (co_await isRecorded(service, meetingId)).value_or(true);
  }
  if (shown.current()) sign->clear();
}

}  // namespace

kit::Task<QString> changeCloudRecording(const kit::Container& values, QString meetingId,
                                        bool record) {
  const Act act = record ? Act::recordInCloud : Act::lead;
  if (!values.read(mayProvider(act))) co_return whyNot(act);
  if (values.read(recordingUiActiveProvider) == record) co_return QString();
  const auto service = values.read(data::meetingRepositoryProvider);
  const auto chatToken = values.read(roomNotifierProvider).chatToken();
  const auto sign = values.holder(recordingTransitionProvider);
  using enum RecordingTransition;
  const auto asked = sign->begin(record ? starting : stopping);
  QString refusal;
  bool mayRun = false;  // although the service refuses
  try {
    if (record)
      co_await service->startRecording(meetingId, chatToken);
    else
      co_await service->stopRecording(meetingId, chatToken);
  } catch (const std::exception&) {
    const auto error = std::current_exception();
    const auto* const answer = core::causeOf<core::ApiException>(error);
    mayRun = !record || (answer && answer->statusCode == 409);
    refusal = recordingErrorText(error);
  }
  const auto isTold = [&] { return values.read(recordingActiveProvider); };
  if (mayRun && asked.current() && !isTold()) {
    const auto isThere = co_await isRecorded(service, meetingId);
    if (asked.current() && isThere.value_or(!record))
      kit::spawn(showUnreported(sign, values.read(kit::clockProvider), service, meetingId),
                 u"[room] is it still recorded"_s);
  }
  // No report will come.
  if (asked.current() && (!refusal.isEmpty() || (!record && !isTold()))) sign->clear();
  if (sign->alive() && values.read(recordingUiActiveProvider) == record) refusal.clear();
  co_return refusal;
}

}  // namespace providers
