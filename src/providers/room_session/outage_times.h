// How long the room session takes to notice an outage, and how long one may last.
#pragma once

#include "providers/room_session/room_reconnect_controller.h"

namespace providers {

constexpr kit::Duration betweenLooks = std::chrono::seconds(2);  // at the media server

// A media server that is frozen lets its clients try for minutes; joining anew is quicker.
constexpr kit::Duration reconnectLimit = std::chrono::seconds(20);

// So long the program itself may take to bring somebody back.
constexpr kit::Duration longestReturn =
    reconnectLimit + 2 * betweenLooks + RoomReconnectController::window;

// Whoever was away for less has missed nothing.
constexpr kit::Duration shortAbsence = 3 * betweenLooks;

}  // namespace providers
