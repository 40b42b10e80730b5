#include "media/ffi/room_mirror.h"

#include <algorithm>

#include "media/media_client.h"

namespace media::ffi {

Publication* findPublication(Participant& participant, const QString& sid) {
  const auto found = std::ranges::find(participant.publications, sid, &Publication::sid);
  return found == participant.publications.end() ? nullptr : &*found;
}

RoomMirror::RoomMirror(Participant user) : local(std::move(user)) {
  local.isLocal = true;
  listening_.setInterval(std::chrono::milliseconds(250));
  QObject::connect(&listening_, &QTimer::timeout, &listening_, [this] { followVoices(); });
}

Participant* RoomMirror::find(const QString& identity) {
  if (identity == local.identity) return &local;
  const auto found = std::ranges::find(remotes, identity, &Participant::identity);
  return found == remotes.end() ? nullptr : &*found;
}

Publication* RoomMirror::remotePublication(const QString& sid) {
  for (Participant& one : remotes)
    if (Publication* const publication = findPublication(one, sid)) return publication;
  return nullptr;
}

void RoomMirror::setMuted(const Participant& participant, Publication& publication, bool muted) {
  publication.muted = muted;
  if (muted) followVoices();
  if (muted)
    tell(event::TrackMuted{participant.identity, publication.sid});
  else
    tell(event::TrackUnmuted{participant.identity, publication.sid});
}

// --- Who speaks ---

void RoomMirror::beginToSpeak(const QStringList& identities) {
  for (const QString& identity : identities) announced_[identity].setRemainingTime(3000);
  followVoices();
}

void RoomMirror::endSpeaking() {
  listening_.stop();
  announced_.clear();
  speaking_.clear();
}

const Publication* RoomMirror::voiceOf(const QString& identity) {
  const Participant* const one = find(identity);
  return one ? one->voice() : nullptr;
}

// The server tells what has changed, and the library only who has begun to speak: who has stopped
// is heard here.
void RoomMirror::followVoices() {
  // A beginning is told once, and may be here before the track is, or before it is unmuted.
  std::erase_if(announced_, [this](const auto& one) {
    const Publication* const voice = voiceOf(one.first);
    if (!voice || voice->muted || !voice->track) return one.second.hasExpired();
    speaking_.try_emplace(one.first, voice->track->sound()).first->second.renew();
    return true;
  });
  std::erase_if(speaking_, [this](const auto& one) {
    const Publication* const voice = voiceOf(one.first);
    return !voice || voice->muted || one.second.isQuiet();
  });
  if (speaking_.empty() && announced_.empty())
    listening_.stop();
  else if (!listening_.isActive())
    listening_.start();
  bool hasChanged = false;
  QStringList identities;
  const auto mark = [&](Participant& one) {
    const bool speaks = speaking_.contains(one.identity);
    hasChanged = std::exchange(one.isSpeaking, speaks) != speaks || hasChanged;
    if (speaks) identities << one.identity;
  };
  mark(local);
  for (Participant& one : remotes) mark(one);
  if (hasChanged) tell(event::ActiveSpeakersChanged{identities});
}

}  // namespace media::ffi
