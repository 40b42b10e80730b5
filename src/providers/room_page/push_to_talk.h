// Who is muted talks while he holds the space bar.
#pragma once

#include "kit/clock.h"
#include "providers/room_page/room_context.h"

namespace providers {

class PushToTalk {
 public:
  explicit PushToTalk(RoomContext& context) : context_(context) {}

  // The space bar goes down. Whether it is taken: nobody else gets it then.
  bool press();
  // Another key goes down before it is up: somebody types.
  void typeOn() {
    if (tap_) tap_->cancel();
  }
  // It comes up, or nobody will hear that: the window has lost the keyboard, or the page closes.
  // `asTap`: too brief to talk. Somebody types, or means the control that has the keyboard.
  enum class Taken { no, yes, asTap };
  Taken release();

  // The key is held and the microphone is on: the host may mute it meanwhile.
  bool isOnAir() const;

 private:
  void speak(bool on);

  RoomContext& context_;
  bool held_ = false;
  std::optional<kit::Timer> tap_;  // while the key is down and does not talk
};

}  // namespace providers
