// What the user sends to a room: tracks and packets.
#pragma once

#include <chrono>
#include <map>
#include <optional>

#include "media/ffi/room_mirror.h"
#include "media/ffi/signal_reader.h"
#include "media/ffi/tracks.h"

namespace media::ffi {

class Sending : public std::enable_shared_from_this<Sending> {
 public:
  Sending(std::shared_ptr<RoomMirror> room, Handle participant)
      : mirror_(std::move(room)), participant_(std::move(participant)) {}

  kit::Task<Publication> publish(std::shared_ptr<LocalTrack> track, PublishOptions options);
  // Whether a track is on its way into the room.
  bool isPublishing() const { return underWay_.use_count() > 1; }
  kit::Task<> unpublish(QString sid);
  kit::Task<> sendData(QByteArray data, DataOptions options);
  // Silence and black pictures for a while, also from what is published meanwhile.
  void holdBack(bool held);

  // --- What happens in the room ---

  // The server takes away what somebody may no longer send, and the library goes on as if it did
  // not: turned on again later, such a track would reach nobody.
  void endForbidden();
  void followMute(Publication& publication, bool muted);
  void unpublished(const QString& sid) { forget(sid, false); }
  // The same track under a new sid, after a full reconnect. Whether it is still wanted.
  bool republished(const QString& formerSid, const QString& sid);
  void connectionLost();
  // What could not be published on the new connection leaves the room.
  void forgetLost();
  // The server may not have heard the last choices, nor the user what a host chose for him.
  void repeatMutes(const SignalReader& told);

  // Lets go of everything inside the library.
  void close();

 private:
  // What is held for a publication beside the value that everybody sees.
  struct Held {
    Handle publication;
    Tap end, muteChoices, muteChanges;
    // Published on a connection that was lost since, and maybe not on the next one.
    bool outdated = false;
    int unconfirmedMutes = 0;  // own changes that the library has yet to repeat as events
    std::optional<std::chrono::steady_clock::time_point> muteChosen;
  };

  void follow(Held& held, const std::shared_ptr<FfiLocalTrack>& track);
  Publication* publicationWith(const std::shared_ptr<LocalTrack>& track);
  void forget(const QString& sid, bool isLost);
  void withdraw(const QString& sid);

  const std::shared_ptr<RoomMirror> mirror_;
  Handle participant_;
  std::map<QString, Held> held_;
  // Each call that publishes holds it, too.
  const std::shared_ptr<int> underWay_ = std::make_shared<int>();
  std::map<TrackSource, int> withdrawals_;  // how often each was forbidden
  bool isHeldBack_ = false;
  std::chrono::steady_clock::time_point lost_;  // when the connection was missed last
};

}  // namespace media::ffi
