// A cloud recording on its way from one state to the other: somebody asked for it, and the media
// room does not report it yet.
#pragma once

#include "kit/state/basics.h"
#include "kit/state/notifier.h"
#include "providers/joining/room_values.h"

namespace providers {

enum class RecordingTransition {
  starting,
  stopping,
  unreported  // the service says that it runs, and the media room has never told
};

class RecordingTransitionNotifier : public kit::Notifier<std::optional<RecordingTransition>> {
 public:
  // The sign falls back after half a minute, should no report come. The recording may still begin.
  void begin(RecordingTransition transition) {
    guard_.cancel();
    setState(transition);
    if (transition != RecordingTransition::unreported)
      guard_ = ref().read(kit::clockProvider)->after(std::chrono::seconds(30), [this] { clear(); });
  }
  void clear() {
    guard_.cancel();
    setState(std::nullopt);
  }
  // What the media room reports now.
  void reported(bool active) {
    if (state() != (active ? RecordingTransition::stopping : RecordingTransition::starting))
      clear();
  }

 protected:
  std::optional<RecordingTransition> build() override {
    ref().onDispose([this] { guard_.cancel(); });
    return std::nullopt;
  }

 private:
  kit::Timer guard_;
};

extern const kit::NotifierProvider<RecordingTransitionNotifier> recordingTransitionProvider;

extern const kit::Provider<bool> recordingBusyProvider;

// What the recording sign shows: it answers the button at once.
extern const kit::Provider<bool> recordingUiActiveProvider;

}  // namespace providers
