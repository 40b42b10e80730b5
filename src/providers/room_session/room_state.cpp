#include "providers/room_session/room_state.h"

using namespace Qt::StringLiterals;

namespace providers {

RoomState RoomState::connecting(QString meetingUuid) {
  RoomState state(Kind::connecting);
  state.meetingUuid_ = std::move(meetingUuid);
  return state;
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
