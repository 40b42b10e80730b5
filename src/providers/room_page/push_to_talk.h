// Who is muted talks while he holds the space bar.
#pragma once

#include "kit/clock.h"
#include "providers/room_page/room_context.h"

namespace providers {

class PushToTalk {
 public:
  explicit PushToTalk(RoomContext& context) : context_(context) {}

  enum class Key { down, up };
  // What the key does where the keyboard is. In a text, talking does not begin, but it ends.
  enum class Use { talks, presses, writes };
  // `asPress`: it was held so briefly that it means the control which has the keyboard.
  enum class Taken { no, yes, asPress };
  Taken press(Key key, Use use);
  // Nobody will hear the key come up: the window has lost the keyboard, or the page closes.
  void release();

  // The key is held and the microphone is on: the host may mute it meanwhile.
  bool isOnAir() const;

 private:
  void speak(bool on);

  RoomContext& context_;
  bool held_ = false;
  std::optional<kit::Timer> tap_;  // runs while the key may still press a control
};

}  // namespace providers
