// Which record button the local user is offered, and where its recording goes.
#pragma once

#include <exception>
#include <optional>

#include <QString>

#include "kit/state/container.h"

namespace providers {

enum class RecordingLocation { cloud, local };
// "LOCAL" in any case is local, anything else the cloud.
RecordingLocation recordingLocationFrom(const QString& word);

struct RecordControl {
  bool offered = false;
  bool enabled = false;
  std::optional<RecordingLocation> location;

  static RecordControl none() { return {}; }
  static RecordControl to(RecordingLocation location) { return {true, true, location}; }
  friend bool operator==(const RecordControl&, const RecordControl&) = default;
};

struct RecordInputs {
  bool roomLive = false;
  bool actsAsHost = false;
  bool cloudAllowed = false;
  bool localAllowed = false;
  RecordingLocation preferred = RecordingLocation::cloud;
  bool meetingStarted = false;
  bool localStateSeeded = false;
  bool granted = false;  // to record on this device
};
RecordControl resolveRecordControl(const RecordInputs& inputs);

// Both by meeting. The second one tells that the meeting wants to be recorded on this device now.
extern const kit::Family<kit::Provider<RecordControl>, QString> recordControlProvider;
extern const kit::Family<kit::Provider<bool>, QString> autoStartLocalRecordingProvider;

// What to tell the user of a recording that could not be changed: the service's own words, if it
// had any.
QString recordingErrorText(const std::exception_ptr& error);

}  // namespace providers
