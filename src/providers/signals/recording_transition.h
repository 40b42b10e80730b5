// A cloud recording on its way from one state to the other: somebody asked for it, and the media
// room does not report it yet.
#pragma once

#include "kit/state/basics.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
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
  // The token is current until somebody begins another one, or a report or the meeting's end comes.
  kit::Generation::Token begin(RecordingTransition transition) {
    const auto mine = changes_.next();
    guard_.cancel();
    if (transition != RecordingTransition::unreported)
      guard_ = ref().read(kit::clockProvider)->after(std::chrono::seconds(30), [this] { clear(); });
    setState(transition);
    return mine;
  }
  void clear() {
    changes_.next();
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
    ref().onDispose([this] {
      changes_.next();
      guard_.cancel();
    });
    return std::nullopt;
  }

 private:
  kit::Generation changes_;
  kit::Timer guard_;
};

extern const kit::NotifierProvider<RecordingTransitionNotifier> recordingTransitionProvider;

extern const kit::Provider<bool> recordingBusyProvider;

// What the recording sign shows: it answers the button at once.
extern const kit::Provider<bool> recordingUiActiveProvider;

}  // namespace providers
