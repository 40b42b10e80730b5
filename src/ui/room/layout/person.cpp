#include "ui/room/layout/person.h"

#include <algorithm>

#include "kit/text.h"

namespace room_layout {
namespace {

// What people may call themselves here; others can send anything, and it must fit into a question.
constexpr int longestName = 100;

bool isLiveVideo(const media::Publication& one) {
  return one.kind == media::TrackKind::video && !one.muted;
}

}  // namespace

QString displayNameOf(const media::Participant& person) {
  return kit::shortened(person.name.isEmpty() ? person.identity : person.name, longestName);
}

bool isMuted(const media::Participant& person) {
  return !sends(person, media::TrackSource::microphone);
}

bool isEncrypted(const media::Participant& person) {
  return std::ranges::any_of(person.publications, &media::Publication::encrypted);
}

bool sends(const media::Participant& person, media::TrackSource device) {
  const bool films = device == media::TrackSource::camera;
  const auto* const publication = films ? person.face() : person.voice();
  return publication && !publication->muted;
}

bool hasLiveVideo(const media::Participant& person) {
  return std::ranges::any_of(person.publications, isLiveVideo);
}

const media::Publication* tileVideo(const media::Participant& person) {
  const auto* const face = person.face();
  const bool isShown = face && !face->muted && face->track && (person.isLocal || face->subscribed);
  return isShown ? face : nullptr;
}

}  // namespace room_layout
