#include "providers/room/hand_raise.h"

#include "providers/meeting/room_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room/room_notifier.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/display_prefs.h"
#include "services/realtime/ws_destinations.h"
#include "services/sounds/ui_sound_service.h"

using namespace Qt::StringLiterals;

namespace providers {

bool toggleHand(const kit::state::Reader& values, const QString& meetingId) {
  const auto room = values.read(roomNotifierProvider);
  const auto* token = room.token();
  const auto* self = room.localParticipant();
  const auto channel = values.holder(webSocketNotifierProvider);
  if (values.read(webSocketNotifierProvider).isConnected()) {
    const bool raised = !values.read(localHandRaisedProvider);
    const kit::Json message{{"type", "PARTICIPANT_EVENT"},
                            {"eventType", raised ? "HAND_RAISED" : "HAND_LOWERED"},
                            {"participantId", self ? self->identity : QString()},
                            {"participantName", self ? self->name : QString()}};
    if (channel->send(message, services::WsDestinations::handRaise(meetingId))) {
      values.set(localHandRaisedProvider, raised);
      return true;
    }
  }
  if (values.read(webSocketNotifierProvider).isConnecting()) return false;
  channel
      ->connect({.meetingId = meetingId,
                 .guestName = values.read(guestDisplayNameProvider).value_or(QString()),
                 .participantId = token ? token->participantId.value_or(QString()) : QString(),
                 .chatToken = token ? token->chatToken.value_or(QString()) : QString()})
      .detach();
  return false;
}

void applyHandEvent(const kit::state::Reader& values, const data::WebSocketEvent& event,
                    const QString& meetingId) {
  using enum data::WsEventType;
  if ((event.type != handRaised && event.type != handLowered) || !event.data) return;
  const QString identity = participantIdentity(*event.data, meetingId);
  if (identity.isEmpty()) return;

  auto hands = values.read(raisedHandsProvider);
  if (event.type == handLowered) {
    hands.remove(identity);
    return values.set(raisedHandsProvider, hands);
  }
  values.set(raisedHandsProvider, hands << identity);
  const auto room = values.read(roomNotifierProvider);
  const bool own = room.token() && room.token()->participantId == identity;
  if (!own && values.read(displayPrefsProvider).handRaiseChime)
    values.read(services::uiSoundServiceProvider)->playHandRaise().detach();
}

void forgetHands(const kit::state::Reader& values) {
  values.set(localHandRaisedProvider, false);
  values.set(raisedHandsProvider, {});
}

const kit::Cell<bool> localHandRaisedProvider{"localHandRaised", false};
const kit::Cell<QSet<QString>> raisedHandsProvider{"raisedHands"};

}  // namespace providers
