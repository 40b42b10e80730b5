#include "services/recording/recording_scene.h"

#include <gmock/gmock.h>

namespace services {
namespace {

using Source = ScenePublication::Source;
using testing::ElementsAre;

SceneParticipant person(const std::string& id, bool local = false) {
  return {.identity = id,
          .name = "Name of " + id,
          .isLocal = local,
          .publications = {{Source::Camera, id + "-cam"}, {Source::Microphone, id + "-mic"}}};
}

std::vector<std::string> identities(const RecordingScene& scene) {
  std::vector<std::string> ids;
  for (const RecordingTile& tile : scene.tiles) ids.push_back(tile.identity);
  return ids;
}

TEST(RecordingScene, PinnedComeFirstAndHiddenAreStillHeard) {
  RecordingSceneInput input{.participants = {person("me", true), person("ann"), person("bob")}};
  input.participants[1].publications[0].subscribed = false;
  input.participants[2].publications[1].muted = true;
  input.participants[2].name.clear();
  input.activeSpeakers = {"ann"};
  input.view = {.pinnedIdentities = {"bob"}, .hideSelfView = true};
  const RecordingScene scene = buildRecordingScene(input);
  EXPECT_THAT(scene.tiles,
              ElementsAre(RecordingTile{"bob", "bob", "bob-cam", false, false, true},
                          RecordingTile{"ann", "Name of ann", "", false, true, false}));
  EXPECT_THAT(scene.audioTracks, ElementsAre("me-mic", "ann-mic"));
}

TEST(RecordingScene, HidingEverybodyHidesNobody) {
  RecordingSceneInput input{.participants = {person("me", true), person("ann"), person("tel")}};
  for (SceneParticipant& participant : input.participants) participant.publications.clear();
  input.view.hideNonVideo = true;
  EXPECT_THAT(identities(buildRecordingScene(input)), ElementsAre("me", "ann", "tel"));
  input.participants[2].isPhone = true;
  EXPECT_THAT(identities(buildRecordingScene(input)), ElementsAre("tel"));
}

TEST(RecordingScene, ChoosesTheScreenAndTheSpeaker) {
  RecordingSceneInput input{.participants = {person("me", true), person("ann"), person("bob")},
                            .speakerView = true};
  EXPECT_EQ(buildRecordingScene(input).speakerIdentity, "me") << "nobody speaks";
  input.activeSpeakers = {"bob"};
  EXPECT_EQ(buildRecordingScene(input).speakerIdentity, "bob");
  for (int i : {1, 2})
    input.participants[i].publications.push_back({Source::ScreenShare, i == 1 ? "s1" : "s2"});
  EXPECT_EQ(buildRecordingScene(input).shareTile->videoTrack, "s1");
  input.screenSharer = "bob";
  EXPECT_EQ(buildRecordingScene(input).shareTile,
            (RecordingTile{"bob", "Name of bob", "s2", true, false, false}));
  for (int i : {1, 2}) input.participants[i].publications.back().muted = true;
  EXPECT_FALSE(buildRecordingScene(input).shareTile);
}

TEST(RecordingScene, WhoeverSpeaksInACrowdIsSeen) {
  RecordingSceneInput input;
  for (const char* id : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9", "ann", "bob"})
    input.participants.push_back(person(id));
  std::string guest;
  const std::pair<std::vector<std::string>, std::string> talk[] = {
      {{}, "8"},   {{"1"}, "8"},   {{"bob"}, "bob"}, {{"ann", "bob"}, "bob"},
      {{}, "bob"}, {{"1"}, "bob"}, {{"ann"}, "ann"}, {{"8"}, "8"}};
  for (const auto& [speaking, last] : talk) {
    input.activeSpeakers = speaking;
    const RecordingScene scene = buildRecordingScene(input, guest);
    guest = scene.guest;
    EXPECT_EQ(layoutRecordingScene(scene).back().tile.identity, last);
  }
  input.activeSpeakers = {"1", "bob"};
  input.speakerView = true;
  EXPECT_EQ(layoutRecordingScene(buildRecordingScene(input)).back().tile.identity, "bob");
}

TEST(RecordingScene, PlacesTilesInEveryLayout) {
  struct Place {
    std::size_t index;
    double x, y, width, height;
  };
  struct Case {
    int people;
    bool share, speaker;
    std::size_t placed;
    std::vector<Place> places;
  };
  const std::vector<Case> cases = {
      {0, false, false, 0, {}},
      {0, true, false, 1, {{0, 8, 8, 1264, 704}}},
      {1, false, true, 1, {{0, 14.22, 8, 1251.56, 704}}},
      {2, false, false, 2, {{0, 8, 183.375, 628, 353.25}, {1, 644, 183.375, 628, 353.25}}},
      {3, false, false, 3, {{2, 330.67, 364, 618.67, 348}}},
      {4, false, false, 4, {{0, 17.33, 8, 618.67, 348}}},
      {4, false, true, 4, {{0, 8, 8, 1264, 552}, {1, 269.33, 568, 241.78, 136}}},
      {8, false, true, 7, {{1, 8, 568, 204, 136}}},
      {12, false, false, 9, {{0, 20.44, 8, 407.70, 229.33}}},
      {4, true, false, 5, {{0, 8, 8, 975, 704}, {2, 991, 165.06, 273, 149.06}}},
      {8, true, true, 7, {{1, 991, 8, 273, 110.67}}},
  };
  for (const Case& c : cases) {
    RecordingScene scene{.speakerLayout = c.speaker, .speakerIdentity = "1"};
    for (int i = 0; i < c.people; ++i) scene.tiles.push_back({.identity = std::to_string(i)});
    if (c.share) scene.shareTile = RecordingTile{.identity = "share", .share = true};
    const std::vector<PlacedTile> placed = layoutRecordingScene(scene);
    const std::string name =
        std::to_string(c.people) + (c.share ? " share" : "") + (c.speaker ? " speaker" : "");
    ASSERT_EQ(placed.size(), c.placed) << name;
    for (const Place& place : c.places) {
      const PlacedTile& tile = placed[place.index];
      EXPECT_NEAR(tile.x, place.x, 0.01) << name;
      EXPECT_NEAR(tile.y, place.y, 0.01) << name;
      EXPECT_NEAR(tile.width, place.width, 0.01) << name;
      EXPECT_NEAR(tile.height, place.height, 0.01) << name;
    }
    if (c.share) {
      EXPECT_TRUE(placed[0].tile.share) << name;
    }
    if (c.speaker && !c.share && c.people > 1) {
      EXPECT_EQ(placed[0].tile.identity, "1") << name;
      EXPECT_EQ(placed[1].tile.identity, "0") << name;
    }
  }
}

}  // namespace
}  // namespace services
