// What can be seen of a room: the connection, who is there with what, and who speaks.
#pragma once

#include <map>
#include <memory>

#include <QTimer>

#include "media/feed.h"
#include "media/ffi/voice.h"
#include "media/media_types.h"

namespace media::ffi {

Publication* findPublication(Participant& participant, const QString& sid);

struct RoomMirror {
  explicit RoomMirror(Participant user);

  ConnectionState connection = ConnectionState::connected;
  Participant local;
  std::vector<Participant> remotes;
  Feed<RoomEvent> events;

  bool isOver() const { return connection == ConnectionState::disconnected; }
  Participant* find(const QString& identity);
  Publication* remotePublication(const QString& sid);

  void setMuted(const Participant& participant, Publication& publication, bool muted);
  void beginToSpeak(const QStringList& identities);
  void endSpeaking();

  template <typename E>
  void tell(E event) const {
    events.send(RoomEvent(std::move(event)));
  }

 private:
  void followVoices();

  std::map<std::weak_ptr<Track>, Voice, std::owner_less<>> voices_;
  QTimer listening_;
};

}  // namespace media::ffi
