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
  listening_.callOnTimeout([this] { followVoices(); });
  listening_.start(std::chrono::milliseconds(250));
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

// The server tells only whose loudness has changed since it told last, and the library leaves out
// who has become silent. So everybody is listened to, and its word counts where it comes first.
void RoomMirror::beginToSpeak(const QStringList& identities) {
  for (const QString& identity : identities) {
    const Participant* const one = find(identity);
    const Publication* const voice = one ? one->voice() : nullptr;
    if (voice && voice->track)
      voices_.try_emplace(voice->track, *voice->track).first->second.begin();
  }
  followVoices();
}

void RoomMirror::endSpeaking() {
  listening_.stop();
  voices_.clear();
}

void RoomMirror::followVoices() {
  std::erase_if(voices_, [](const auto& one) { return one.first.expired(); });
  bool hasChanged = false;
  QStringList identities;
  const auto mark = [&](Participant& one) {
    const Publication* const voice = one.voice();
    const bool speaks = voice && !voice->muted && voice->track &&
                        voices_.try_emplace(voice->track, *voice->track).first->second.speaks();
    hasChanged = std::exchange(one.isSpeaking, speaks) != speaks || hasChanged;
    if (speaks) identities << one.identity;
  };
  mark(local);
  for (Participant& one : remotes) mark(one);
  if (hasChanged) tell(event::ActiveSpeakersChanged{identities});
}

}  // namespace media::ffi
