#include "media/media_types.h"

#include <algorithm>

namespace media {

namespace {

template <typename Field>
const Publication* findPublication(const Participant& participant, Field Publication::*field,
                                   const Field& value) {
  const auto found = std::ranges::find(participant.publications, value, field);
  return found == participant.publications.end() ? nullptr : &*found;
}

}  // namespace

bool Permissions::allows(TrackSource source) const {
  return canPublish && (sources.empty() || std::ranges::find(sources, source) != sources.end());
}

const Publication* Participant::publication(TrackSource source) const {
  return findPublication(*this, &Publication::source, source);
}

const Publication* Participant::publicationWithSid(const QString& sid) const {
  return findPublication(*this, &Publication::sid, sid);
}

}  // namespace media
