// Writes to the log what the camera really sends, whenever that has changed.
#pragma once

#include "kit/clock.h"
#include "providers/devices/room_companion.h"
#include "services/media/local_tracks.h"

namespace providers {

class SenderStatsLog final : public RoomCompanion,
                             public std::enable_shared_from_this<SenderStatsLog> {
 public:
  explicit SenderStatsLog(kit::Ref ref);

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void ended() override;

 private:
  kit::Task<> look();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LocalTracks> tracks_;
  kit::Timer timer_;
  QString last_;
};

extern const kit::Provider<std::shared_ptr<SenderStatsLog>> senderStatsLogProvider;

// Such as "f 1280x720@30 | h 640x360@30 | q off | limited=bandwidth".
QString describeVideoSend(std::vector<media::SentStream> layers);

}  // namespace providers
