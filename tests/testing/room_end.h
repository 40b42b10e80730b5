// The code of what a room has ended with; empty without an error.
#pragma once

#include "providers/room_session/room_state.h"

namespace testing_kit {

inline QString endOf(const providers::RoomState& state) {
  return state.end() ? codeOf(state.end()->reason) : QString();
}

}  // namespace testing_kit
