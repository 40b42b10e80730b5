// The connection to the media room: joining and leaving. There is at most one room, and the newest
// join or leave wins.
#pragma once

#include "config/livekit_config.h"
#include "data/repositories/livekit_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "services/media/media_client_provider.h"

namespace services {

class LiveKitService : public std::enable_shared_from_this<LiveKitService> {
 public:
  using Room = std::shared_ptr<media::MediaRoom>;
  using Token = data::LiveKitTokenResponse;

  LiveKitService(std::shared_ptr<media::MediaClient> client,
                 std::shared_ptr<data::LiveKitRepository> repository, config::LiveKitConfig config,
                 std::shared_ptr<kit::Clock> clock);

  // Why meetings are not possible on this computer; empty when they are.
  QString unavailableReason() const { return client_->unavailableReason(); }

  // Leave any other room first. A join that a newer one or a leave has overtaken fails, and its
  // room is left again.
  kit::Task<Room> connectToMeeting(QString meetingId, data::RoomEntry entry);
  kit::Task<Room> connectWithPrefetchedToken(Token token);
  // Never fails.
  kit::Task<> disconnect();

  // The present room and the newest token for it; both are none outside of a room.
  const Room& room() const { return room_; }
  std::optional<Token> token() const;
  media::ConnectionState connectionState() const;
  bool isConnected() const { return connectionState() == media::ConnectionState::connected; }
  const media::Participant* localParticipant() const;
  // A guest's word to the service has its own time.
  void renewChatToken(const QString& chatToken) {
    if (token_) token_->chatToken = chatToken;
  }
  // Whether a new token would give the user the rights and the part that he has in the room now.
  bool isAsGranted(const Token& token) const;
  // What a publication of the room, also of the local user, shows or plays now; null when nothing.
  std::shared_ptr<media::Track> track(const QString& sid) const;

  // These fail with "LiveKit room is not connected" outside of a room.
  Room requireRoom() const;
  // Without a limit of its own a camera gets that of the configuration.
  kit::Task<media::Publication> publishCameraTrack(std::shared_ptr<media::LocalTrack> track,
                                                   int maxBitrate = 0);
  kit::Task<media::Publication> publishMicrophoneTrack(std::shared_ptr<media::LocalTrack> track);

 private:
  using Attempt = kit::Generation::Token;

  kit::Task<> leaveRoom();
  kit::Task<Room> connectWithToken(Attempt attempt, Token token);
  kit::Task<Room> open(Attempt attempt, Token token);

  std::shared_ptr<media::MediaClient> client_;
  std::shared_ptr<data::LiveKitRepository> repository_;
  config::LiveKitConfig config_;
  std::shared_ptr<kit::Clock> clock_;

  Room room_;
  std::optional<Token> token_;
  kit::Generation attempts_;
  // Connecting and disconnecting: a room that is left is gone before the next one is entered.
  kit::SerialQueue connections_;
};

extern const kit::Provider<std::shared_ptr<LiveKitService>> liveKitServiceProvider;

}  // namespace services
