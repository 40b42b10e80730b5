#include "providers/room_session/attendance.h"

#include "providers/room_session/room_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"

namespace providers {

const kit::Provider<bool> attendingProvider{
    "attending",
    [](kit::Ref ref) {
      const auto room = ref.watch(roomNotifierProvider);
      const bool isBroughtBack = ref.watch(roomReconnectControllerProvider).isTrying();
      return room.isLive() || room.isConnecting() || isBroughtBack;
    },
    kit::Keep::whileUsed};

}  // namespace providers
