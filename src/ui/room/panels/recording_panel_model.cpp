#include "recording_panel_model.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/recording/cloud_recording.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/signals/recording_transition.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Status = providers::LocalRecordingStatus;

Status localStatus(const kit::Container& values) {
  return values.read(providers::localRecordingControllerProvider);
}

}  // namespace

void RecordingPanelModel::start() {
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::recordControlProvider(meetingId_), again);
  follow(providers::localRecordingControllerProvider, again);
  follow(providers::recordingUiActiveProvider, again);
  follow(providers::recordingBusyProvider, again);
}

providers::RecordControl RecordingPanelModel::control() const {
  return container().read(providers::recordControlProvider(meetingId_));
}

bool RecordingPanelModel::isLocal() const {
  return control().location == providers::RecordingLocation::local;
}

bool RecordingPanelModel::isActive() const {
  if (!isLocal()) return container().read(providers::recordingUiActiveProvider);
  return localStatus(container()) == Status::recording ||
         localStatus(container()) == Status::paused;
}

bool RecordingPanelModel::isPaused() const {
  return isLocal() && localStatus(container()) == Status::paused;
}

bool RecordingPanelModel::isBusy() const {
  if (!isLocal()) return container().read(providers::recordingBusyProvider);
  return localStatus(container()) == Status::starting ||
         localStatus(container()) == Status::stopping;
}

QString RecordingPanelModel::place() const {
  return isLocal() ? l10n::texts().room_recordingToDevice() : l10n::texts().room_recordingToCloud();
}

QString RecordingPanelModel::status() const {
  const auto texts = l10n::texts();
  if (!isLocal()) {
    if (isBusy()) return action();
    return isActive() ? texts.room_recordingLive() : texts.room_recordingIdle();
  }
  switch (localStatus(container())) {
    case Status::idle:
      return texts.room_recordingIdle();
    case Status::starting:
      return texts.room_recordingStarting();
    case Status::recording:
      return texts.room_deviceRecordingLive();
    case Status::paused:
      return texts.room_localRecordingPaused();
    case Status::stopping:
      return texts.room_localRecordingSaving();
  }
  return {};
}

QString RecordingPanelModel::action() const {
  const auto texts = l10n::texts();
  if (isLocal()) {
    if (isBusy()) return status();
    return isActive() ? texts.room_stopDeviceRecording() : texts.room_recordToDevice();
  }
  if (isBusy()) return isActive() ? texts.room_recordingStarting() : texts.room_recordingStopping();
  return isActive() ? texts.room_stopRecording() : texts.room_startRecording();
}

void RecordingPanelModel::record(bool on) {
  if (!isEnabled()) return;
  if (isLocal())
    container()
        .holder(providers::localRecordingControllerProvider)
        ->change(on, meetingId_, [](const QString& text) { showAppToast(text); })
        .detach();
  else
    recordInCloud(on).detach();
}

kit::Task<> RecordingPanelModel::recordInCloud(bool on) {
  const auto open = life();
  const QString refusal = co_await providers::changeCloudRecording(container(), meetingId_, on);
  if (open && !refusal.isEmpty()) showAppToast(refusal);
}

void RecordingPanelModel::pause(bool paused) {
  const auto recording = container().holder(providers::localRecordingControllerProvider);
  kit::spawn(paused ? recording->pause() : recording->resume(), u"[recording] pausing"_s);
}

}  // namespace ui
