#include "providers/room_session/meeting_channel.h"

#include "providers/joining/join_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/room_notifier.h"

namespace providers {

kit::Task<> openMeetingChannel(const kit::state::Reader& values, const QString& meetingId) {
  const auto room = values.read(roomNotifierProvider);
  return values.holder(webSocketNotifierProvider)
      ->connect(
          {.meetingId = meetingId,
           .guestName = values.read(joinValuesProvider(meetingId)).guestName.value_or(QString()),
           .participantId = values.read(ownPlaceProvider).self.identity,
           .chatToken = room.chatToken().value_or(QString())});
}

}  // namespace providers
