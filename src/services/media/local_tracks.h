// What this client sends to the room: one track of each source.
#pragma once

#include "services/media/livekit_service.h"

namespace services {

class LocalTracks {
 public:
  using Source = media::TrackSource;
  using Track = std::shared_ptr<media::LocalTrack>;

  explicit LocalTracks(std::shared_ptr<LiveKitService> service) : service_(std::move(service)) {}

  // Null when nothing of this source is published.
  const media::Publication* publication(Source source) const;
  Track track(Source source) const;
  bool isOn(Source source) const;

  // By the word of the media server, which counts for hosts, too.
  bool isAllowed(Source source) const;

  kit::Task<> unpublish(Source source) const;

 private:
  std::shared_ptr<LiveKitService> service_;
};

extern const kit::Provider<std::shared_ptr<LocalTracks>> localTracksProvider;

}  // namespace services
