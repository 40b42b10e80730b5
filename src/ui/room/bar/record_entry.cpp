#include "record_entry.h"

#include "l10n/localization.h"

namespace ui {
namespace {

using providers::LocalRecordingStatus, providers::RecordingLocation;

RecordEntry onThisDevice(LocalRecordingStatus status) {
  const auto texts = l10n::texts();
  switch (status) {
    case LocalRecordingStatus::idle:
      return {texts.room_recordToDevice(), true, false};
    case LocalRecordingStatus::starting:
      return {texts.room_recordingStarting(), false, false};
    case LocalRecordingStatus::stopping:
      return {texts.room_localRecordingSaving(), false, false};
    case LocalRecordingStatus::recording:
    case LocalRecordingStatus::paused:
      return {texts.room_stopDeviceRecording(), true, true};
  }
  return {};
}

RecordEntry inTheCloud(CloudRecording cloud) {
  const auto texts = l10n::texts();
  if (cloud.changing)
    return {cloud.active ? texts.room_recordingStarting() : texts.room_recordingStopping(), false,
            cloud.active};
  return {cloud.active ? texts.room_stopRecording() : texts.room_startRecording(), true,
          cloud.active};
}

}  // namespace

RecordEntry recordEntry(const providers::RecordControl& control, CloudRecording cloud,
                        LocalRecordingStatus local) {
  auto entry =
      control.location == RecordingLocation::local ? onThisDevice(local) : inTheCloud(cloud);
  entry.enabled = entry.enabled && control.enabled;
  return entry;
}

}  // namespace ui
