#include "providers/recording/cloud_recording.h"

#include <algorithm>

#include "data/repositories/meeting_repository.h"
#include "providers/recording/record_control.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/recording_transition.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

kit::Task<bool> runsAlready(std::shared_ptr<data::MeetingRepository> service, QString meetingId) {
  try {
    const auto recordings = co_await service->listRecordings(meetingId);
    co_return std::ranges::any_of(recordings, &data::Recording::isActive);
  } catch (const std::exception&) {
    co_return false;
  }
}

}  // namespace

kit::Task<QString> changeCloudRecording(const kit::Container& values, QString meetingId,
                                        bool record) {
  const Act act = record ? Act::recordInCloud : Act::lead;
  if (!values.read(mayProvider(act))) co_return whyNot(act);
  if (values.read(recordingUiActiveProvider) == record) co_return QString();
  const auto service = values.read(data::meetingRepositoryProvider);
  const auto chatToken = values.read(roomNotifierProvider).chatToken();
  const auto transition = values.holder(recordingTransitionProvider);
  using enum RecordingTransition;
  transition->begin(record ? starting : stopping);
  QString refusal;
  try {
    if (record)
      co_await service->startRecording(meetingId, chatToken);
    else
      co_await service->stopRecording(meetingId, chatToken);
  } catch (const std::exception&) {
    refusal = recordingErrorText(std::current_exception());
  }
  const bool isThere = record && !refusal.isEmpty() && co_await runsAlready(service, meetingId);
  if (isThere) refusal.clear();
  if (!transition->alive()) co_return refusal;
  if (isThere)
    transition->begin(unreported);
  else if (!refusal.isEmpty() || (!record && !values.read(recordingActiveProvider)))
    transition->clear();
  co_return refusal;
}

}  // namespace providers
