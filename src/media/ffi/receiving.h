// What is received from the others in a room.
#pragma once

#include <chrono>
#include <map>

#include "media/ffi/library.h"
#include "media/ffi/room_mirror.h"

namespace media {
class AudioOutput;
}

namespace media::ffi {

class Receiving {
 public:
  Receiving(std::shared_ptr<RoomMirror> room, std::shared_ptr<AudioOutput> output)
      : mirror_(std::move(room)), output_(std::move(output)) {}

  void setSubscribed(const QString& sid, bool subscribed);
  void setShown(const QString& sid, std::optional<QSize> size);

  // --- What happens in the room ---

  // Whether it counts: of all that one person may offer, only so much.
  bool add(Participant& participant, const pb::OwnedTrackPublication& publication);
  // Nothing more comes of it.
  void letGo(const QString& sid) { held_.erase(sid); }
  bool holds(const QString& sid) const { return held_.contains(sid); }
  void forget(const Participant& gone);
  void attach(const pb::TrackSubscribed& event);
  void giveUp(const pb::TrackSubscriptionFailed& event);
  void detach(const pb::TrackUnsubscribed& event);
  void refuse(const QString& sid);
  // What was asked for on a connection that was just being made has been lost.
  void askAgain();

  // Lets go of everything inside the library; the others stay readable without tracks.
  void close();

 private:
  // What is held for a publication beside the value that everybody sees.
  struct Held {
    Handle publication;
    Tap playing;
    // What the library was asked for last, and whether it has yet to answer: asked for the opposite
    // meanwhile it gives a track without pictures.
    bool asked = false;
    bool isPending = false;
    std::chrono::steady_clock::time_point changed;
  };

  Publication* find(const QString& sid);
  void settle(const Publication& publication);
  void ask(const Publication& publication);
  void settleLater(const QString& sid);
  void unsubscribed(const QString& sid);
  void keepNewOnesOn();

  const std::shared_ptr<RoomMirror> mirror_;
  const std::shared_ptr<AudioOutput> output_;
  std::map<QString, Held> held_;
  QObject later_;  // what still waits ends with it
};

}  // namespace media::ffi
