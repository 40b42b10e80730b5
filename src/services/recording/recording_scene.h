// What goes into the picture of a local recording, and where each tile stands on its canvas.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace services {

// The meeting as the room screen shows it now.
struct ScenePublication {
  enum class Source { Camera, Microphone, ScreenShare, ScreenShareAudio };

  Source source = Source::Camera;
  std::string trackId;  // Empty while there is no track.
  bool muted = false;
  bool subscribed = true;

  bool isVideo() const { return source == Source::Camera || source == Source::ScreenShare; }
};

struct SceneParticipant {
  std::string identity;
  std::string name;
  bool isLocal = false;
  bool isPhone = false;
  std::vector<ScenePublication> publications;
};

struct SceneViewPrefs {
  std::vector<std::string> pinnedIdentities;
  bool hideSelfView = false;
  bool hideNonVideo = false;
};

struct RecordingSceneInput {
  std::vector<SceneParticipant> participants;
  std::vector<std::string> activeSpeakers;
  SceneViewPrefs view;
  std::string screenSharer;  // Identity, or empty.
  bool speakerView = false;
};

struct RecordingTile {
  std::string identity;
  std::string label;
  std::string videoTrack;  // Track id, or empty.
  bool share = false;
  bool speaking = false;
  bool muted = false;

  bool operator==(const RecordingTile&) const = default;
};

struct RecordingScene {
  std::vector<RecordingTile> tiles;
  std::optional<RecordingTile> shareTile;
  bool speakerLayout = false;
  std::string speakerIdentity;
  std::vector<std::string> audioTracks;
  std::string guest;  // Identity of who has the last place because he spoke, or empty.
};

struct PlacedTile {
  RecordingTile tile;
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;
};

inline constexpr double recordingWidth = 1280;
inline constexpr double recordingHeight = 720;

// `guest` is that of the scene before.
RecordingScene buildRecordingScene(const RecordingSceneInput& input, const std::string& guest = {});

// In drawing order.
std::vector<PlacedTile> layoutRecordingScene(const RecordingScene& scene);

}  // namespace services
