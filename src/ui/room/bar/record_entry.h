// How the menu offers to record the meeting.
#pragma once

#include "providers/recording/local_recording_controller.h"
#include "providers/recording/record_control.h"

namespace ui {

struct RecordEntry {
  QString text;
  bool enabled = false;
  bool running = false;
  friend bool operator==(const RecordEntry&, const RecordEntry&) = default;
};

// In the cloud: as the recording sign shows it, and whether it is still changing.
struct CloudRecording {
  bool active = false;
  bool changing = false;
};

RecordEntry recordEntry(const providers::RecordControl& control, CloudRecording cloud,
                        providers::LocalRecordingStatus local);

}  // namespace ui
