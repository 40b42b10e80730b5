// Shares a screen or a window of this computer, and knows who else shares.
#pragma once

#include "data/failure.h"
#include "kit/clock.h"
#include "providers/devices/room_companion.h"
#include "providers/devices/room_media_values.h"
#include "services/media/local_tracks.h"

namespace providers {

class ScreenSharing final : public RoomCompanion,
                            public std::enable_shared_from_this<ScreenSharing> {
 public:
  explicit ScreenSharing(kit::Ref ref);

  // The source is one of MediaClient::screenSources(); none is the first screen. A call during
  // another one is ignored. Fails with NotAllowed when the host forbids it, and with SomebodyShares
  // when another share has begun since the call.
  kit::Task<> setScreenShareEnabled(bool enabled, std::optional<QString> sourceId = std::nullopt);
  bool isScreenShareActive() const;
  // The user has been away for so long that he does not expect to be seen.
  void endAfterAbsence();

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  kit::Task<> share(std::optional<QString> sourceId);
  kit::Task<> endShare();
  QStringList othersWhoShare() const;
  QString nameOf(const QString& identity) const;
  void checkLeave(const QStringList& known) const;
  void keepRules();
  void stopFor(const QString& reason);
  void muted(const media::event::TrackMuted& track);
  void followSharers();
  void shareEnded(bool byOutage);
  kit::Task<> shareAgain(std::shared_ptr<media::LocalTrack> track);

  kit::Ref ref_;
  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<services::LocalTracks> tracks_;
  std::shared_ptr<kit::Clock> clock_;
  bool busy_ = false;
  std::shared_ptr<media::LocalTrack> shared_, returning_;  // the latter after an outage
  media::PublishOptions options_;
  kit::Subscription leave_;
  // Who shared already when the user decided to share, too; and when his share stood.
  QStringList known_;
  kit::Duration began_{0};
  std::optional<kit::Duration> returned_;  // from the last outage since
};

class SomebodyShares : public data::Failure {
 public:
  using Failure::Failure;
};

extern const kit::Provider<std::shared_ptr<ScreenSharing>> screenSharingProvider;

// Who stays keeps the place, new ones come last.
QStringList nextShareOrder(const QStringList& present, const QStringList& sharing);

// From the build's SCREENSHARE_CODEC, such as "h264"; none for the room's own codec.
std::optional<media::VideoCodec> screenShareCodec(const QString& setting);

}  // namespace providers
