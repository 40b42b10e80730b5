// A part of the room page that follows the program's state while the page is open.
#pragma once

#include "providers/room_page/room_context.h"

namespace providers {

class RoomPart {
 protected:
  explicit RoomPart(RoomContext& context) : context_(context) {}

  template <typename T>
  void follow(const kit::Readable<T>& provider,
              kit::state::ListenerCall<std::type_identity_t<T>> call,
              kit::Fire fire = kit::Fire::onChange) {
    following_.push_back(context_.values.subscribe(provider, std::move(call), fire));
  }

  RoomContext& context_;

 private:
  std::vector<kit::Subscription> following_;
};

}  // namespace providers
