// What the program knows about the media room: whether it is being joined, live or lost, and who is
// in it.
#pragma once

#include <memory>

#include "data/models/livekit_token.h"
#include "data/room_end.h"
#include "media/media_client.h"

namespace providers {

class RoomState {
 public:
  // A room that is joined. The local participant comes first, hidden ones are left out.
  struct Live {
    std::shared_ptr<media::MediaRoom> room;
    data::LiveKitTokenResponse token;
    std::vector<media::Participant> participants;
    friend bool operator==(const Live&, const Live&) = default;
  };

  static RoomState disconnected() { return RoomState(Kind::disconnected); }
  static RoomState connecting(QString meetingUuid);
  // Connected, or reconnecting while the media client brings a lost connection back. `isMuted`: the
  // system mutes the microphone. `isCut`: nothing comes any more, which the client notices later.
  static RoomState live(std::shared_ptr<media::MediaRoom> room, data::LiveKitTokenResponse token,
                        bool isMuted, bool isCut);
  static RoomState error(data::RoomEnd end);

  bool isDisconnected() const { return kind_ == Kind::disconnected; }
  bool isConnecting() const { return kind_ == Kind::connecting; }
  bool isConnected() const { return kind_ == Kind::connected; }
  bool isReconnecting() const { return kind_ == Kind::reconnecting; }
  bool isError() const { return kind_ == Kind::error; }
  bool isLive() const { return live_ != nullptr; }

  // Null or empty when there is none.
  std::shared_ptr<media::MediaRoom> room() const;
  const data::LiveKitTokenResponse* token() const;
  std::optional<QString> chatToken() const;
  const std::vector<media::Participant>& participants() const;
  const media::Participant* localParticipant() const;
  // Why there is no room; null without an error.
  const data::RoomEnd* end() const { return end_ ? &*end_ : nullptr; }

  // Whether the service let the local user in as the host; co-hosts are not meant.
  bool isHost() const { return live_ && live_->token.host; }

  // What the local participant sends.
  bool isCameraEnabled() const { return sends(media::TrackSource::camera); }
  bool isMicrophoneEnabled() const { return sends(media::TrackSource::microphone); }
  bool isScreenShareEnabled() const { return sends(media::TrackSource::screenShare); }

  // Whether the small window may open by itself: in a shared screen it would show up.
  bool allowsAutoPip(bool windowIsExcludedFromCapture) const {
    return isLive() && (!isScreenShareEnabled() || windowIsExcludedFromCapture);
  }

  // Without the token's secrets.
  QString toText() const;
  friend bool operator==(const RoomState& a, const RoomState& b);

 private:
  enum class Kind { disconnected, connecting, connected, reconnecting, error };
  explicit RoomState(Kind kind) : kind_(kind) {}
  RoomState(Kind kind, Live live)
      : kind_(kind), live_(std::make_shared<const Live>(std::move(live))) {}
  bool sends(media::TrackSource source) const;

  Kind kind_;
  std::shared_ptr<const Live> live_;
  QString meetingUuid_;  // while connecting
  std::optional<data::RoomEnd> end_;
};

}  // namespace providers
