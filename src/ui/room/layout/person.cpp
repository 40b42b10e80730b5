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
  const auto& all = person.publications;
  const auto sound = std::ranges::find(all, media::TrackKind::audio, &media::Publication::kind);
  return sound == all.end() || sound->muted;
}

bool sends(const media::Participant& person, media::TrackSource source) {
  const auto* const publication = person.publication(source);
  return publication && !publication->muted;
}

bool hasLiveVideo(const media::Participant& person) {
  return std::ranges::any_of(person.publications, isLiveVideo);
}

const media::Publication* tileVideo(const media::Participant& person) {
  const media::Publication* other = nullptr;
  for (const auto& one : person.publications) {
    const bool isShown = isLiveVideo(one) && one.track && (person.isLocal || one.subscribed);
    if (!isShown || one.source == media::TrackSource::screenShare) continue;
    if (one.source == media::TrackSource::camera) return &one;
    if (!other) other = &one;
  }
  return other;
}

}  // namespace room_layout
