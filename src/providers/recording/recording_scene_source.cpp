#include "providers/recording/recording_scene_source.h"

#include "providers/rights/person_facts.h"

namespace providers {
namespace {

using Source = services::ScenePublication::Source;

std::optional<Source> sourceOf(media::TrackSource source) {
  using enum media::TrackSource;
  switch (source) {
    case camera:
      return Source::Camera;
    case microphone:
      return Source::Microphone;
    case screenShare:
      return Source::ScreenShare;
    case screenShareAudio:
      return Source::ScreenShareAudio;
    case unknown:
      break;
  }
  return std::nullopt;
}

services::SceneParticipant sceneParticipant(const media::Participant& person) {
  services::SceneParticipant result{.identity = person.identity.toStdString(),
                                    .name = person.name.toStdString(),
                                    .isLocal = person.isLocal,
                                    .isPhone = person.isPhone()};
  for (const auto& one : person.publications)
    if (const auto source = sourceOf(one.source))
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
