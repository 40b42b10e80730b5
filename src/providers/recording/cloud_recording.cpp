#include "providers/recording/cloud_recording.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "providers/recording/record_control.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/recording_transition.h"

using namespace Qt::StringLiterals;

namespace providers {

kit::Task<QString> changeCloudRecording(const kit::Container& values, QString meetingId,
                                        bool record) {
  const Act act = record ? Act::recordInCloud : Act::lead;
  if (!values.read(mayProvider(act))) co_return whyNot(act);
  if (values.read(recordingUiActiveProvider) == record) co_return QString();
  const auto service = values.read(data::meetingRepositoryProvider);
  const auto chatToken = values.read(roomNotifierProvider).chatToken();
  const auto transition = values.holder(recordingTransitionProvider);
  // What never begins would stand in the way of the next try.
  const auto end = [service, meetingId, chatToken] {
    kit::spawn(service->stopRecording(meetingId, chatToken), u"[room] an overdue recording"_s);
  };
  if (record)
    transition->begin(RecordingTransition::starting, end);
  else
    transition->begin(RecordingTransition::stopping);
  QString refusal;
  try {
    if (record)
      co_await service->startRecording(meetingId, chatToken);
    else
      co_await service->stopRecording(meetingId, chatToken);
  } catch (const std::exception&) {
    refusal = recordingErrorText(std::current_exception());
    if (transition->alive()) transition->clear();
  }
  co_return refusal;
}

}  // namespace providers
