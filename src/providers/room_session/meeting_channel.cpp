#include "providers/room_session/meeting_channel.h"

#include "providers/joining/join_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/room_notifier.h"

namespace providers {

kit::Task<> openMeetingChannel(const kit::state::Reader& values, const QString& meetingId) {
  const auto room = values.read(roomNotifierProvider);
  const auto* const token = room.token();
  const auto own = [&](auto member) {
    return token ? (token->*member).value_or(QString()) : QString();
  };
  return values.holder(webSocketNotifierProvider)
      ->connect(
          {.meetingId = meetingId,
           .guestName = values.read(joinValuesProvider(meetingId)).guestName.value_or(QString()),
           .participantId = own(&data::LiveKitTokenResponse::participantId),
           .chatToken = own(&data::LiveKitTokenResponse::chatToken)});
}

}  // namespace providers
