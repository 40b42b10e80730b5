/*
 * Connects wanted tracks to the recording's sources: pictures go to a slot, sound to a queue. A
 * tap adds itself to its track when built and removes itself when destroyed, so erasing it from
 * its map ends the connection. Both update methods share one template; removeAll() ends the taps
 * but leaves the slots and queues in sources_.
 */
#include "native/local_recording/recording_taps.h"

#include <algorithm>
#include <utility>

namespace native {

RecordingVideoTap::RecordingVideoTap(std::shared_ptr<VideoTrack> track,
                                     std::shared_ptr<FrameSlot> slot)
    : track_(std::move(track)), slot_(std::move(slot)) {
  track_->addSink(this);
}

// Members are destroyed after this body, so a delivery that removeSink() waits for still finds
// slot_ alive.
RecordingVideoTap::~RecordingVideoTap() { track_->removeSink(this); }

void RecordingVideoTap::onFrame(const VideoFrame& frame) {
  if (!frame.isEmpty()) slot_->store(frame);
}

RecordingAudioTap::RecordingAudioTap(std::shared_ptr<AudioTrack> track,
                                     std::shared_ptr<AudioQueue> queue)
    : track_(std::move(track)), queue_(std::move(queue)) {
  track_->addSink(this);
}

RecordingAudioTap::~RecordingAudioTap() { track_->removeSink(this); }

void RecordingAudioTap::onAudio(const AudioChunk& chunk) {
  // The samples are read as 16-bit integers below; a chunk of another width is dropped, as it
  // would turn into noise.
  if (chunk.bitsPerSample != 16) return;
  queue_->push(static_cast<const std::int16_t*>(chunk.data), chunk.sampleRate, chunk.channels,
               chunk.frames);
}

namespace {

// The same for pictures and sound: drops the taps that nobody wants, then adds the missing ones.
template <typename Taps, typename Drop, typename Make>
void update(Taps& taps, const MediaTracks& tracks, const std::vector<std::string>& wantedIds,
            const char* kind, const RecordingTaps::Log& log, Drop drop, Make make) {
  for (auto tap = taps.begin(); tap != taps.end();) {
    // A copy, because erase() destroys the key while drop() and the log still need it.
    const std::string id = tap->first;
    if (tracks.isReady() && std::ranges::find(wantedIds, id) != wantedIds.end()) {
      ++tap;
      continue;
    }
    // Erasing first ends the deliveries, so nothing feeds the source any more when drop() removes
    // it. While the tracks are not ready, every tap goes this way.
    tap = taps.erase(tap);
    drop(id);
    log(std::string("untapped ") + kind + " " + id);
  }
  if (!tracks.isReady()) return;
  for (const std::string& id : wantedIds) {
    const MediaTrack track = tracks.track(id);
    // Somebody who was lost and found again has new tracks under the old ids.
    const auto known = taps.find(id);
    // A tap stays when its track is unchanged or cannot be found just now. An id without a tap
    // goes on to make(), which gives null for a missing track, and that is logged again on each
    // update.
    if (known != taps.end() && (!track || known->second.origin == track.origin)) continue;
    if (auto tap = make(id, track)) {
      // The new tap is listening already when this assignment destroys the old one under the same
      // id.
      taps[id] = {track.origin, std::move(tap)};
      log(std::string("tapping ") + kind + " " + id);
    } else {
      log(std::string(kind) + " track not found: " + id);
    }
  }
}

}  // namespace

RecordingTaps::RecordingTaps(const MediaTracks& tracks, MediaSources& sources, Log log)
    : tracks_(tracks), sources_(sources), log_(std::move(log)) {}

void RecordingTaps::updateVideo(const std::vector<std::string>& wantedIds) {
  update(
      videoTaps_, tracks_, wantedIds, "video", log_,
      [this](const std::string& id) { sources_.removeVideoSlot(id); },
      [this](const std::string& id, const MediaTrack& track) {
        // Null also when the id belongs to a sound track. The slot is asked for only when there
        // are pictures to fill it.
        return track.video
                   ? std::make_unique<RecordingVideoTap>(track.video, sources_.videoSlot(id))
                   : nullptr;
      });
}

void RecordingTaps::updateAudio(const std::vector<std::string>& wantedIds) {
  update(
      audioTaps_, tracks_, wantedIds, "audio", log_,
      [this](const std::string& id) { sources_.removeAudioQueue(id); },
      [this](const std::string& id, const MediaTrack& track) {
        return track.audio
                   ? std::make_unique<RecordingAudioTap>(track.audio, sources_.audioQueue(id))
                   : nullptr;
      });
}

void RecordingTaps::removeAll() {
  videoTaps_.clear();
  audioTaps_.clear();
}

}  // namespace native
