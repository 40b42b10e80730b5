// Who is muted talks while he holds the space bar.
#pragma once

#include "providers/room_page/room_context.h"

namespace providers {

class PushToTalk {
 public:
  explicit PushToTalk(RoomContext& context) : context_(context) {}

  enum class Key { down, up };
  // Whether the key was taken. Elsewhere it belongs to a text field or to a focused control: then
  // talking does not begin, but it ends.
  bool press(Key key, bool belongsElsewhere);
  // Nobody will hear the key come up: the window has lost the keyboard, or the page closes.
  void release();

  // The key is held and the microphone is on: the host may mute it meanwhile.
  bool isOnAir() const;

 private:
  void speak(bool on);

  RoomContext& context_;
  bool held_ = false;
};

}  // namespace providers
