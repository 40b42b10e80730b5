#include "providers/room_session/hand_raise.h"

#include <algorithm>

#include "providers/choices/switches.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"
#include "services/realtime/ws_destinations.h"
#include "services/sounds/ui_sound_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

constexpr int mostEarlyHands = 100;

bool isPresent(const RoomState& room, const QString& identity) {
  return std::ranges::find(room.participants(), identity, &media::Participant::identity) !=
         room.participants().end();
}

// False without a connection.
bool tellHand(const kit::state::Reader& values, const QString& meetingId, bool raised) {
  const auto room = values.read(roomNotifierProvider);
  const auto* self = room.localParticipant();
  const kit::Json message{{"type", "PARTICIPANT_EVENT"},
                          {"eventType", raised ? "HAND_RAISED" : "HAND_LOWERED"},
                          {"participantId", self ? self->identity : QString()},
                          {"participantName", self ? self->name : QString()}};
  return values.holder(webSocketNotifierProvider)
      ->send(message, services::WsDestinations::handRaise(meetingId));
}

}  // namespace

bool toggleHand(const kit::state::Reader& values, const QString& meetingId) {
  const auto channel = values.read(webSocketNotifierProvider);
  if (channel.isConnected() && tellHand(values, meetingId, !values.read(localHandRaisedProvider)))
    return true;
  if (channel.isConnecting()) return false;
  openMeetingChannel(values, meetingId).detach();
  return false;
}

void showHand(const kit::state::Reader& values, const QString& identity, bool raised) {
  auto hands = values.read(raisedHandsProvider);
  if (identity.isEmpty() || hands.contains(identity) == raised) return;
  // A hand may be told of before its owner is seen, but whoever sends can make up people without
  // end.
  if (raised && hands.size() >= mostEarlyHands &&
      !isPresent(values.read(roomNotifierProvider), identity))
    return;
  raised ? hands += identity : hands -= identity;
  values.set(raisedHandsProvider, hands);
}

void applyHandEvent(const kit::state::Reader& values, const data::WebSocketEvent& event,
                    const QString& meetingId) {
  using enum data::WsEventType;
  if ((event.type != handRaised && event.type != handLowered) || !event.data) return;
  const bool raised = event.type == handRaised;
  const QString identity = participantIdentity(*event.data, meetingId);
  const bool own = values.read(ownPlaceProvider).self.identity == identity;
  showHand(values, identity, raised);
  // Others may lower it, too.
  if (own) return values.set(localHandRaisedProvider, raised);
  if (raised && values.read(attendingProvider) &&
      values.read(raisedHandsProvider).contains(identity) &&
      values.read(displayPrefsProvider).handRaiseChime)
    values.read(services::uiSoundServiceProvider)->playHandRaise().detach();
}

void forgetHands(const kit::state::Reader& values) {
  values.set(localHandRaisedProvider, false);
  values.set(raisedHandsProvider, {});
}

const kit::Cell<bool> localHandRaisedProvider{"localHandRaised", false, kit::Keep::always};
const kit::Cell<QSet<QString>> raisedHandsProvider{"raisedHands", {}, kit::Keep::always};

}  // namespace providers
