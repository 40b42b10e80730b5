// The camera and the microphone that this client has in the room.
//
// Nothing is sent that was not asked for: a muted device is muted before the room sees it, and what
// an operation brings after it was given up is thrown away.
#pragma once

#include <functional>
#include <map>

#include "services/media/livekit_service.h"

namespace services {

class LocalTracks : public std::enable_shared_from_this<LocalTracks> {
 public:
  using Source = media::TrackSource;
  using Track = std::shared_ptr<media::LocalTrack>;
  using Open = std::function<kit::Task<Track>()>;

  explicit LocalTracks(std::shared_ptr<LiveKitService> service) : service_(std::move(service)) {}

  // Throws when the user may not send something, with what to tell him. It is asked before a device
  // opens, and again after each wait, because the rules may change meanwhile.
  std::function<void(Source)> askLeave = [](Source) {};

  // Null when nothing of this source is published.
  Track track(Source source) const;
  bool isOn(Source source) const;

  // Puts another device in the place of the present one, which stays when the new one fails.
  kit::Task<> publish(Source source, Open open, bool muted);
  kit::Task<> unpublish(Source source);
  // Unmutes what is there; opens a device when there is nothing or it has gone.
  kit::Task<> turnOn(Source source, Open open);
  // Mutes what is there and closes its device.
  kit::Task<> turnOff(Source source);

  // Whether the room believes something else than what this client does; and the mending of that.
  bool isOutOfStep(Source source) const;
  kit::Task<> resendMute(Source source);

  // For cameras that are published from now on; 0 is the room's own.
  void limitCameraBitrate(int bitsPerSecond) { maxCameraBitrate_ = bitsPerSecond; }

  // Ends what is under way: its result comes too late.
  void giveUp(Source source) { attempts_[source].next(); }

 private:
  const media::Publication* publication(Source source) const;
  kit::Task<media::Publication> send(Source source, Track track);

  std::shared_ptr<LiveKitService> service_;
  std::map<Source, kit::Generation> attempts_;
  int maxCameraBitrate_ = 0;
};

extern const kit::Provider<std::shared_ptr<LocalTracks>> localTracksProvider;

}  // namespace services
