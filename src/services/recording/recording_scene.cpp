#include "services/recording/recording_scene.h"

#include <algorithm>
#include <cmath>

namespace services {
namespace {

using Participants = std::vector<const SceneParticipant*>;
using Source = ScenePublication::Source;

constexpr double gap = 8;
constexpr std::size_t mostSideTiles = 6;
constexpr std::size_t mostGridTiles = 9;

bool contains(const std::vector<std::string>& texts, const std::string& text) {
  return std::ranges::find(texts, text) != texts.end();
}

bool shows(const SceneParticipant& participant, Source source) {
  return std::ranges::any_of(participant.publications, [&](const ScenePublication& publication) {
    return publication.source == source && !publication.muted;
  });
}

const SceneParticipant* activeScreenSharer(const RecordingSceneInput& input) {
  const SceneParticipant* first = nullptr;
  for (const SceneParticipant& participant : input.participants) {
    if (!shows(participant, Source::ScreenShare)) continue;
    if (participant.identity == input.screenSharer) return &participant;
    if (!first) first = &participant;
  }
  return first;
}

Participants visibleParticipants(const RecordingSceneInput& input, const SceneParticipant* sharer) {
  const SceneViewPrefs& view = input.view;
  const auto stays = [&](const SceneParticipant& participant) {
    if (!view.hideSelfView && !view.hideNonVideo) return true;
    if (&participant == sharer || contains(view.pinnedIdentities, participant.identity))
      return true;
    if (view.hideSelfView && participant.isLocal) return false;
    return !view.hideNonVideo || participant.isPhone || shows(participant, Source::Camera) ||
           shows(participant, Source::ScreenShare);
  };
  Participants all, visible;
  for (const SceneParticipant& participant : input.participants) {
    all.push_back(&participant);
    if (stays(participant)) visible.push_back(&participant);
  }
  return visible.empty() ? all : visible;
}

// The track of the first publication that can be seen or heard here.
std::string usableTrack(const SceneParticipant& participant, Source source) {
  for (const ScenePublication& publication : participant.publications)
    if (publication.source == source && !publication.trackId.empty() && !publication.muted &&
        (participant.isLocal || publication.subscribed))
      return publication.trackId;
  return {};
}

std::string labelOf(const SceneParticipant& participant) {
  return participant.name.empty() ? participant.identity : participant.name;
}

std::string speakerOf(const std::vector<RecordingTile>& tiles) {
  const auto speaking = std::ranges::find(tiles, true, &RecordingTile::speaking);
  if (speaking != tiles.end()) return speaking->identity;
  return tiles.empty() ? std::string() : tiles.front().identity;
}

std::vector<PlacedTile> besideShare(const RecordingScene& scene) {
  if (scene.tiles.empty())
    return {{*scene.shareTile, gap, gap, recordingWidth - 2 * gap, recordingHeight - 2 * gap}};
  const double column = std::floor(0.22 * recordingWidth);
  const double shareWidth = recordingWidth - column - 3 * gap;
  std::vector<PlacedTile> placed{
      {*scene.shareTile, gap, gap, shareWidth, recordingHeight - 2 * gap}};
  const std::size_t count = std::min(scene.tiles.size(), mostSideTiles);
  const double n = static_cast<double>(count);
  const double height =
      std::min((column - 2 * gap) * 9 / 16, (recordingHeight - (n + 1) * gap) / n);
  for (std::size_t i = 0; i < count; ++i)
    placed.push_back({scene.tiles[i], shareWidth + 2 * gap,
                      gap + static_cast<double>(i) * (height + gap), column - gap, height});
  return placed;
}

std::vector<PlacedTile> aroundSpeaker(const RecordingScene& scene) {
  const double strip = std::floor(0.2 * recordingHeight);
  const double mainHeight = recordingHeight - strip - 3 * gap;
  auto main = std::ranges::find(scene.tiles, scene.speakerIdentity, &RecordingTile::identity);
  if (main == scene.tiles.end()) main = scene.tiles.begin();
  std::vector<PlacedTile> placed{{*main, gap, gap, recordingWidth - 2 * gap, mainHeight}};

  const std::size_t count = std::min(scene.tiles.size() - 1, mostSideTiles);
  const double n = static_cast<double>(count);
  const double height = strip - gap;
  const double width = std::min(height * 16 / 9, (recordingWidth - (n + 1) * gap) / n);
  double x = (recordingWidth - (n * width + (n - 1) * gap)) / 2;
  for (auto tile = scene.tiles.begin(); tile != scene.tiles.end() && placed.size() <= count;
       ++tile) {
    if (tile == main) continue;
    placed.push_back({*tile, x, mainHeight + 2 * gap, width, height});
    x += width + gap;
  }
  return placed;
}

std::vector<PlacedTile> inGrid(const RecordingScene& scene) {
  const int count = static_cast<int>(std::min(scene.tiles.size(), mostGridTiles));
  if (count == 0) return {};
  const int columns = count == 1 ? 1 : count <= 4 ? 2 : 3;
  const int rows = (count + columns - 1) / columns;
  const double rowHeight = (recordingHeight - (rows + 1) * gap) / rows;
  double width = (recordingWidth - (columns + 1) * gap) / columns;
  double height = width * 9 / 16;
  if (height > rowHeight) {
    height = rowHeight;
    width = 16 * rowHeight / 9;
  }
  std::vector<PlacedTile> placed;
  for (int i = 0; i < count; ++i) {
    const int row = i / columns;
    const int inRow = row == rows - 1 ? count - columns * (rows - 1) : columns;
    const double left = (recordingWidth - (inRow * width + (inRow - 1) * gap)) / 2;
    placed.push_back({scene.tiles[i], left + i % columns * (width + gap),
                      row * (rowHeight + gap) + gap + (rowHeight - height) / 2, width, height});
  }
  return placed;
}

// Of a crowd only the first are drawn. Whoever speaks among the others has the last place, and
// keeps it until another one needs it.
void seatGuest(RecordingScene& scene, const std::string& former) {
  const std::size_t places = scene.shareTile       ? mostSideTiles
                             : scene.speakerLayout ? 1 + mostSideTiles
                                                   : mostGridTiles;
  if (scene.tiles.size() <= places) return;
  const auto last = scene.tiles.begin() + static_cast<std::ptrdiff_t>(places - 1);
  const auto speaker = std::ranges::find(last, scene.tiles.end(), true, &RecordingTile::speaking);
  auto guest = std::ranges::find(last, scene.tiles.end(), former, &RecordingTile::identity);
  const bool isSilent = guest == scene.tiles.end() || !guest->speaking;
  if (isSilent && speaker != scene.tiles.end()) guest = speaker;
  if (guest == scene.tiles.end()) return;
  scene.guest = guest->identity;
  std::iter_swap(last, guest);
}

}  // namespace

RecordingScene buildRecordingScene(const RecordingSceneInput& input, const std::string& guest) {
  const SceneParticipant* sharer = activeScreenSharer(input);
  Participants participants = visibleParticipants(input, sharer);
  std::ranges::stable_partition(participants, [&](const SceneParticipant* participant) {
    return contains(input.view.pinnedIdentities, participant->identity);
  });

  RecordingScene scene;
  scene.speakerLayout = input.speakerView;
  for (const SceneParticipant* participant : participants)
    scene.tiles.push_back({.identity = participant->identity,
                           .label = labelOf(*participant),
                           .videoTrack = usableTrack(*participant, Source::Camera),
                           .speaking = contains(input.activeSpeakers, participant->identity),
                           .muted = !shows(*participant, Source::Microphone)});
  if (sharer)
    if (const std::string track = usableTrack(*sharer, Source::ScreenShare); !track.empty())
      scene.shareTile = RecordingTile{sharer->identity, labelOf(*sharer), track, true};
  seatGuest(scene, guest);
  if (input.speakerView) scene.speakerIdentity = speakerOf(scene.tiles);

  // Everybody is heard, also who is not seen.
  for (const SceneParticipant& participant : input.participants)
    for (const ScenePublication& publication : participant.publications)
      if (!publication.isVideo() && !publication.trackId.empty() && !publication.muted &&
          (participant.isLocal || publication.subscribed))
        scene.audioTracks.push_back(publication.trackId);
  return scene;
}

std::vector<PlacedTile> layoutRecordingScene(const RecordingScene& scene) {
  if (scene.shareTile) return besideShare(scene);
  if (scene.speakerLayout && scene.tiles.size() >= 2) return aroundSpeaker(scene);
  return inGrid(scene);
}

}  // namespace services
