// A part of the room page that follows the program's state while the page is open.
#pragma once

#include "providers/room_page/room_desk.h"

namespace providers {

class RoomPart {
 protected:
  explicit RoomPart(RoomDesk& desk) : desk_(desk) {}

  template <typename T>
  void follow(const kit::Readable<T>& provider,
              kit::state::ListenerCall<std::type_identity_t<T>> call,
              kit::Fire fire = kit::Fire::onChange) {
    following_.push_back(desk_.values.subscribe(provider, std::move(call), fire));
  }

  RoomDesk& desk_;

 private:
  std::vector<kit::Subscription> following_;
};

}  // namespace providers
