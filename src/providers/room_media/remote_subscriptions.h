// Chooses what is received: everybody's sound, every shared screen, and the cameras that are shown.
#pragma once

#include <QSet>

#include "kit/clock.h"
#include "providers/room/room_companion.h"
#include "services/media/livekit_service.h"

namespace providers {

class RemoteSubscriptions final : public RoomCompanion {
 public:
  explicit RemoteSubscriptions(kit::Ref ref);

  // The sids of the participants whose cameras are to be seen.
  void updateVideoSubscriptions(QSet<QString> participants);

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override { timer_.cancel(); }

 private:
  void apply();
  void checkSound();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LiveKitService> service_;
  QSet<QString> wanted_;
  kit::Timer timer_;
};

extern const kit::Provider<std::shared_ptr<RemoteSubscriptions>> remoteSubscriptionsProvider;

// The server's word on who speaks comes late: somebody who is muted does not speak.
bool showAsSpeaking(const media::Participant& participant);

}  // namespace providers
