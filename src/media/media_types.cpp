#include "media/media_types.h"

#include <algorithm>
#include <tuple>

namespace media {

namespace {

// Of those that fit. One that is on goes first, then one that says it is from this source.
template <typename Fits>
const Publication* best(const Participant& person, TrackSource source, Fits fits) {
  const Publication* best = nullptr;
  const auto rank = [source](const Publication& one) {
    return std::pair(!one.muted, one.source == source);
  };
  for (const Publication& one : person.publications)
    if (fits(one) && (!best || rank(one) > rank(*best))) best = &one;
  return best;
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
  return best(*this, source, [source](const Publication& one) { return one.source == source; });
}

const Publication* Participant::publicationWithSid(const QString& sid) const {
  const auto found = std::ranges::find(publications, sid, &Publication::sid);
  return found == publications.end() ? nullptr : &*found;
}

const Publication* Participant::voice() const {
  return best(*this, TrackSource::microphone, [](const Publication& one) {
    return one.kind == TrackKind::audio && one.source != TrackSource::screenShareAudio;
  });
}

const Publication* Participant::face() const {
  return best(*this, TrackSource::camera, [](const Publication& one) {
    return one.kind == TrackKind::video && one.source != TrackSource::screenShare;
  });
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
