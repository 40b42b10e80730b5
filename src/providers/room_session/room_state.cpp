#include "providers/room_session/room_state.h"

#include "providers/rights/person_facts.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

bool isHidden(const media::Participant& participant) {
  return participant.identity == u"system-announcer" || waitsToBeLetIn(participant);
}

std::vector<media::Participant> visibleParticipants(const media::MediaRoom& room) {
  std::vector<media::Participant> visible{room.localParticipant()};
  const bool mayReceive = room.localParticipant().permissions.canSubscribe;
  for (const auto& remote : room.remoteParticipants()) {
    if (isHidden(remote)) continue;
    visible.push_back(remote);
    // The tracks of somebody who may not receive them stay, and are black.
    if (!mayReceive)
      for (auto& one : visible.back().publications) one.track.reset();
  }
  return visible;
}

}  // namespace

RoomState RoomState::connecting(QString meetingUuid) {
  RoomState state(Kind::connecting);
  state.meetingUuid_ = std::move(meetingUuid);
  return state;
}

RoomState RoomState::live(std::shared_ptr<media::MediaRoom> room, data::LiveKitTokenResponse token,
                          bool isMuted, bool isCut) {
  Live live{room, std::move(token), visibleParticipants(*room)};
  // On or not, nobody hears a microphone that the system has muted.
  auto& me = live.participants.front();
  for (auto& own : me.publications)
    own.muted |= isMuted && me.isLocal && own.source == media::TrackSource::microphone;
  // Only the media client's own word ends an outage: who is there, the server also tells those whom
  // no sound and picture reaches.
  const bool isLost = isCut || room->connectionState() != media::ConnectionState::connected;
  // Nobody knows who speaks then.
  for (auto& one : live.participants) one.isSpeaking &= !isLost;
  return {isLost ? Kind::reconnecting : Kind::connected, std::move(live)};
}

RoomState RoomState::error(data::RoomEnd end) {
  RoomState state(Kind::error);
  state.end_ = std::move(end);
  return state;
}

std::shared_ptr<media::MediaRoom> RoomState::room() const { return live_ ? live_->room : nullptr; }

const data::LiveKitTokenResponse* RoomState::token() const {
  return live_ ? &live_->token : nullptr;
}

std::optional<QString> RoomState::chatToken() const {
  return live_ ? live_->token.chatToken : std::nullopt;
}

const std::vector<media::Participant>& RoomState::participants() const {
  static const std::vector<media::Participant> nobody;
  return live_ ? live_->participants : nobody;
}

const media::Participant* RoomState::localParticipant() const {
  const auto& all = participants();
  return all.empty() || !all.front().isLocal ? nullptr : &all.front();
}

bool RoomState::sends(media::TrackSource source) const {
  const auto* const me = localParticipant();
  const auto* const publication = me ? me->publication(source) : nullptr;
  return publication && !publication->muted;
}

QString RoomState::toText() const {
  const auto flag = [](bool on) { return on ? u"true"_s : u"false"_s; };
  switch (kind_) {
    case Kind::disconnected:
      return u"RoomState.disconnected()"_s;
    case Kind::connecting:
      return u"RoomState.connecting(meetingUuid: "_s + meetingUuid_ + u')';
    case Kind::error:
      return u"RoomState.error(message: "_s + codeOf(end_->reason) + u')';
    case Kind::connected:
    case Kind::reconnecting:
      break;
  }
  return (isConnected() ? u"RoomState.connected(room: "_s : u"RoomState.reconnecting(room: "_s) +
         live_->token.roomName + u", token: "_s + live_->token.toText() + u", participants: "_s +
         QString::number(participants().size()) + u", isCameraEnabled: "_s +
         flag(isCameraEnabled()) + u", isMicrophoneEnabled: "_s + flag(isMicrophoneEnabled()) +
         u", isScreenShareEnabled: "_s + flag(isScreenShareEnabled()) + u')';
}

bool operator==(const RoomState& a, const RoomState& b) {
  const bool sameRoom = a.live_ == b.live_ || (a.live_ && b.live_ && *a.live_ == *b.live_);
  return sameRoom && a.kind_ == b.kind_ && a.meetingUuid_ == b.meetingUuid_ && a.end_ == b.end_;
}

}  // namespace providers
