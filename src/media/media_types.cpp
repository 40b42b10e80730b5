#include "media/media_types.h"

#include <algorithm>
#include <tuple>

namespace media {

namespace {

template <typename Field>
const Publication* findPublication(const Participant& participant, Field Publication::*field,
                                   const Field& value) {
  const auto found = std::ranges::find(participant.publications, value, field);
  return found == participant.publications.end() ? nullptr : &*found;
}

}  // namespace

std::optional<MediaProblem> whySentAway(DisconnectReason goodbye) {
  if (goodbye == DisconnectReason::participantRemoved) return MediaProblem::removed;
  if (goodbye == DisconnectReason::roomDeleted) return MediaProblem::ended;
  return std::nullopt;
}

bool Permissions::allows(TrackSource source) const {
  return canPublish && (sources.empty() || std::ranges::find(sources, source) != sources.end());
}

const Publication* Participant::publication(TrackSource source) const {
  return findPublication(*this, &Publication::source, source);
}

const Publication* Participant::publicationWithSid(const QString& sid) const {
  return findPublication(*this, &Publication::sid, sid);
}

const Publication* Participant::voice() const {
  if (const auto* const microphone = publication(TrackSource::microphone)) return microphone;
  const auto found = std::ranges::find_if(publications, [](const Publication& one) {
    return one.kind == TrackKind::audio && one.source != TrackSource::screenShareAudio;
  });
  return found == publications.end() ? nullptr : &*found;
}

const Publication* Participant::face() const {
  const Publication* best = nullptr;
  const auto rank = [](const Publication& one) {
    return std::pair(!one.muted, one.source == TrackSource::camera);
  };
  for (const Publication& one : publications) {
    if (one.kind != TrackKind::video || one.source == TrackSource::screenShare) continue;
    if (!best || rank(one) > rank(*best)) best = &one;
  }
  return best;
}

Participant& insertByJoining(std::vector<Participant>& people, Participant newcomer) {
  const auto isEarlier = [](const Participant& one, const Participant& other) {
    // Whose time is not known comes last.
    if (one.joinedAt == 0 || other.joinedAt == 0) return one.joinedAt != 0 && other.joinedAt == 0;
    return std::tie(one.joinedAt, one.sid) < std::tie(other.joinedAt, other.sid);
  };
  const auto place = std::ranges::upper_bound(people, newcomer, isEarlier);
  return *people.insert(place, std::move(newcomer));
}

}  // namespace media
