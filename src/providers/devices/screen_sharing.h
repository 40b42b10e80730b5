// Shares a screen or a window of this computer, and knows who else shares.
#pragma once

#include "providers/devices/room_companion.h"
#include "providers/devices/room_media_values.h"
#include "services/media/local_tracks.h"

namespace providers {

class ScreenSharing final : public RoomCompanion,
                            public std::enable_shared_from_this<ScreenSharing> {
 public:
  explicit ScreenSharing(kit::Ref ref);

  // The source is one of MediaClient::screenSources(); none is the first screen. A call during
  // another one is ignored.
  kit::Task<> setScreenShareEnabled(bool enabled, std::optional<QString> sourceId = std::nullopt);
  bool isScreenShareActive() const;

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  kit::Task<> share(std::optional<QString> sourceId);
  void followSharers();
  void shareEnded(bool byOutage);
  kit::Task<> shareAgain();

  kit::Ref ref_;
  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<services::LocalTracks> tracks_;
  bool busy_ = false;
  std::shared_ptr<media::LocalTrack> shared_;
  media::PublishOptions options_;
};

extern const kit::Provider<std::shared_ptr<ScreenSharing>> screenSharingProvider;

// Who stays keeps the place, new ones come last.
QStringList nextShareOrder(const QStringList& present, const QStringList& sharing);

// From the build's SCREENSHARE_CODEC, such as "h264"; none for the room's own codec.
std::optional<media::VideoCodec> screenShareCodec(const QString& setting);

}  // namespace providers
