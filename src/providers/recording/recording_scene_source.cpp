#include "providers/recording/recording_scene_source.h"

#include "providers/rights/person_facts.h"

namespace providers {
namespace {

using Source = services::ScenePublication::Source;

// As the room shows and plays him: devices and programs of others do not always say what a track
// is.
std::optional<Source> sourceOf(const media::Participant& person, const media::Publication& one) {
  using enum media::TrackSource;
  if (one.source == screenShare) return Source::ScreenShare;
  if (one.source == screenShareAudio) return Source::ScreenShareAudio;
  if (one.kind == media::TrackKind::audio) return Source::Microphone;
  return &one == person.face() ? std::optional(Source::Camera) : std::nullopt;
}

services::SceneParticipant sceneParticipant(const media::Participant& person) {
  services::SceneParticipant result{.identity = person.identity.toStdString(),
                                    .name = person.name.toStdString(),
                                    .isLocal = person.isLocal,
                                    .isPhone = person.isPhone()};
  for (const auto& one : person.publications)
    if (const auto source = sourceOf(person, one))
      result.publications.push_back({.source = *source,
                                     .trackId = one.track ? one.sid.toStdString() : std::string(),
                                     .muted = one.muted,
                                     .subscribed = one.subscribed});
  return result;
}

}  // namespace

std::optional<services::RecordingSceneInput> recordingSceneInput(const RoomState& room,
                                                                 const RoomViewPrefs& view,
                                                                 const QString& screenSharer,
                                                                 bool speakerView) {
  if (!room.isLive()) return std::nullopt;
  services::RecordingSceneInput input{
      .view = {.hideSelfView = view.hideSelfView, .hideNonVideo = view.hideNonVideo},
      .screenSharer = screenSharer.toStdString(),
      .speakerView = speakerView};
  for (const auto& identity : view.pinnedIdentities)
    input.view.pinnedIdentities.push_back(identity.toStdString());
  for (const auto& person : room.participants()) {
    input.participants.push_back(sceneParticipant(person));
    if (showAsSpeaking(person)) input.activeSpeakers.push_back(person.identity.toStdString());
  }
  return input;
}

}  // namespace providers
