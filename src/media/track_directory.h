// Tracks by their ids, for the application and the host's engines, which share no other objects.
// Used on the application's thread.
#pragma once

#include <atomic>
#include <map>

#include "media/media_client.h"

namespace media {

class TrackDirectory {
 public:
  // Where ids are looked for that were not added: the publications of the room.
  std::function<std::shared_ptr<Track>(const QString& sid)> findPublished;

  // The track stays known for as long as somebody else keeps it.
  void add(const QString& id, std::weak_ptr<Track> track) { tracks_[id] = std::move(track); }
  void remove(const QString& id) { tracks_.erase(id); }

  // Null when there is none.
  std::shared_ptr<Track> find(const QString& id) const {
    if (const auto added = tracks_.find(id); added != tracks_.end()) return added->second.lock();
    return findPublished ? findPublished(id) : nullptr;
  }

 private:
  std::map<QString, std::weak_ptr<Track>> tracks_;
};

// A video track whose pictures come from the program itself.
class PictureTrack final : public Track {
 public:
  PictureTrack() : Track(TrackKind::video) {}
  void show(const VideoFrame& picture) {
    if (enabled_) pictures().send(picture);
  }
  bool isEnabled() const override { return enabled_; }
  void setEnabled(bool enabled) override { enabled_ = enabled; }

 private:
  std::atomic<bool> enabled_ = true;
};

}  // namespace media
