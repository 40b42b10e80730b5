// Opens the camera and the microphone while a room is being joined, and publishes them when it
// stands. A device that fails does not hold up the meeting.
#pragma once

#include "providers/devices/local_media_control.h"

namespace providers {

class JoinMedia final : public RoomCompanion, public std::enable_shared_from_this<JoinMedia> {
 public:
  explicit JoinMedia(kit::Ref ref);

  void joining() override;
  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  kit::Task<> entered() override;
  void ended() override;

 private:
  using Source = media::TrackSource;
  using Track = services::LocalTracks::Track;
  using Open = services::LocalTracks::Open;
  // Null when the device did not open.
  using Prepared = std::optional<kit::Completer<Track>>;

  static kit::Task<Track> openWithRetry(std::shared_ptr<kit::Clock> clock, Open open);
  static kit::Task<> prepare(std::shared_ptr<kit::Clock> clock, std::vector<Open> choices,
                             kit::Completer<Track> opened);
  static kit::Task<> discard(kit::Completer<Track> opened);
  kit::Completer<Track> begin(std::vector<Open> choices);
  kit::Task<> bring(Source source, Prepared& prepared);
  kit::Task<> publish(Source source, Prepared prepared);
  kit::Task<Track> arrivalOf(kit::Completer<Track> opened);
  kit::Task<> publishTrack(Source source, Track track);

  kit::Ref ref_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<LocalMediaControl> control_;
  std::shared_ptr<services::LocalTracks> tracks_;
  kit::Generation joins_;
  Prepared camera_;
  Prepared microphone_;
  MicMode mode_ = MicMode::noiseRemoval;
};

extern const kit::Provider<std::shared_ptr<JoinMedia>> joinMediaProvider;

}  // namespace providers
