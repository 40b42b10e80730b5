#include "media/ffi/gathering.h"

#include <algorithm>

#include "media/media_client.h"

namespace media::ffi {

Publication* findPublication(Participant& participant, const QString& sid) {
  const auto found = std::ranges::find(participant.publications, sid, &Publication::sid);
  return found == participant.publications.end() ? nullptr : &*found;
}

Gathering::Gathering(Participant user) : local(std::move(user)) {
  local.isLocal = true;
  listening_.setInterval(std::chrono::milliseconds(250));
  QObject::connect(&listening_, &QTimer::timeout, &listening_, [this] { followVoices(); });
}

Participant* Gathering::find(const QString& identity) {
  if (identity == local.identity) return &local;
  const auto found = std::ranges::find(remotes, identity, &Participant::identity);
  return found == remotes.end() ? nullptr : &*found;
}

Publication* Gathering::remotePublication(const QString& sid) {
  for (Participant& one : remotes)
    if (Publication* const publication = findPublication(one, sid)) return publication;
  return nullptr;
}

void Gathering::setMuted(const Participant& participant, Publication& publication, bool muted) {
  publication.muted = muted;
  if (muted) followVoices();
  if (muted)
    tell(event::TrackMuted{participant.identity, publication.sid});
  else
    tell(event::TrackUnmuted{participant.identity, publication.sid});
}

// --- Who speaks ---

void Gathering::beginToSpeak(const QStringList& identities) {
  for (const QString& identity : identities) {
    const Participant* const one = find(identity);
    const Publication* const voice = one ? one->voice() : nullptr;
    if (voice && voice->track)
      speaking_.try_emplace(identity, voice->track->sound()).first->second.renew();
  }
  followVoices();
}

void Gathering::endSpeaking() {
  listening_.stop();
  speaking_.clear();
}

// The server tells what has changed, and the library only who has begun to speak: who has stopped
// is heard here.
void Gathering::followVoices() {
  std::erase_if(speaking_, [this](const auto& one) {
    const Participant* const speaker = find(one.first);
    const Publication* const voice = speaker ? speaker->voice() : nullptr;
    return !voice || voice->muted || one.second.isQuiet();
  });
  if (speaking_.empty())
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
