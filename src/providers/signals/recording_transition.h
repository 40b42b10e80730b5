// A cloud recording on its way from one state to the other: somebody asked for it, and the media
// room does not report it yet.
#pragma once

#include "kit/state/basics.h"
#include "kit/state/news.h"
#include "kit/state/notifier.h"
#include "providers/joining/room_values.h"

namespace providers {

enum class RecordingTransition { starting, stopping };

// Changes that were asked for and never came.
extern const kit::Cell<kit::News<>> recordingOverdueProvider;

class RecordingTransitionNotifier : public kit::Notifier<std::optional<RecordingTransition>> {
 public:
  // Ends by itself after half a minute, should no report come, with this call.
  void begin(RecordingTransition transition, std::function<void()> overdue = {}) {
    setState(transition);
    guard_ = ref().read(kit::clockProvider)->after(std::chrono::seconds(30), [this, overdue] {
      clear();
      if (overdue) overdue();
      kit::happened(ref(), recordingOverdueProvider);
    });
  }
  void clear() {
    guard_.cancel();
    setState(std::nullopt);
  }
  // What the media room reports now.
  void reported(bool active) {
    if (state() == (active ? RecordingTransition::starting : RecordingTransition::stopping))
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
