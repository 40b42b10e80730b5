#include "ui/room/layout/stage_choice.h"

#include "media/track_directory.h"
#include "testing/testing.h"
#include "ui/room/layout/person.h"
#include "ui/room/layout/video_fit.h"

using namespace Qt::StringLiterals;

namespace room_layout {
namespace {

using media::TrackKind, media::TrackSource;

media::Publication video(TrackSource source, bool muted = false) {
  return {.sid = u"v"_s, .kind = TrackKind::video, .source = source, .muted = muted};
}

// Ann (the user), Ben with a camera, Cem on the phone, Dan who only shares his screen.
const People people{
    {.identity = u"ann"_s, .isLocal = true},
    {.identity = u"ben"_s, .publications = {video(TrackSource::camera)}},
    {.identity = u"cem"_s, .kind = media::ParticipantKind::phone},
    {.identity = u"dan"_s, .publications = {video(TrackSource::screenShare)}},
};

QStringList names(const QList<int>& positions, const People& all = people) {
  QStringList result;
  for (const int i : positions) result += all[i].identity;
  return result;
}

TEST(StageChoice, TheBoardGoesBeforeTheScreenAndThatBeforeTheVideo) {
  EXPECT_EQ(chooseStage({true, true, true, true}), StageKind::whiteboard);
  EXPECT_EQ(chooseStage({false, true, true, true}), StageKind::presentation);
  EXPECT_EQ(chooseStage({false, false, true, true}), StageKind::sharedMedia);
  EXPECT_EQ(chooseStage({false, false, false, true}), StageKind::speaker);
  EXPECT_EQ(chooseStage({}), StageKind::gallery);
}

TEST(StageChoice, OfSeveralSharersThePreferredOneIsShown) {
  People all = people;
  all[1].publications.push_back(video(TrackSource::screenShare));
  EXPECT_EQ(activeScreenSharer(all, u"dan"_s)->identity, u"dan"_s);
  EXPECT_EQ(activeScreenSharer(all, u"gone"_s)->identity, u"ben"_s);
  EXPECT_EQ(activeScreenSharer(all, std::nullopt)->identity, u"ben"_s);
  all[1].publications.back().muted = all[3].publications.back().muted = true;
  EXPECT_EQ(activeScreenSharer(all, u"dan"_s), nullptr);
}

TEST(StageChoice, PeopleAreHiddenAsTheUserLikes) {
  const auto shown = [](const providers::RoomViewPrefs& view) {
    return names(visibleUnderViewPrefs(people, view, std::nullopt)).join(u' ');
  };
  EXPECT_EQ(shown({}), u"ann ben cem dan"_s);
  EXPECT_EQ(shown({.hideSelfView = true}), u"ben cem dan"_s);
  EXPECT_EQ(shown({.hideNonVideo = true}), u"ben cem dan"_s);
  EXPECT_EQ(shown({.pinnedIdentities = {u"ann"_s}, .hideSelfView = true}), u"ann ben cem dan"_s);
  // Somebody is always there.
  const People alone{people[0]};
  EXPECT_EQ(names(visibleUnderViewPrefs(alone, {.hideSelfView = true}, {}), alone),
            QStringList(u"ann"_s));
}

TEST(StageChoice, ATileShowsACameraThatArrives) {
  const auto track = std::make_shared<media::PictureTrack>();
  auto camera = video(TrackSource::camera), screen = video(TrackSource::screenShare),
       other = video(TrackSource::unknown);
  for (auto* one : {&camera, &screen, &other}) {
    one->track = track;
    one->subscribed = true;
  }
  const auto shown = [](std::vector<media::Publication> all) {
    const media::Participant person{.publications = std::move(all)};
    const auto* found = tileVideo(person);
    return found ? std::optional(found->source) : std::nullopt;
  };
  EXPECT_EQ(shown({screen, other, camera}), TrackSource::camera);
  EXPECT_EQ(shown({screen, other}), TrackSource::unknown);
  EXPECT_EQ(shown({screen}), std::nullopt);
  camera.subscribed = false;
  EXPECT_EQ(shown({camera}), std::nullopt);
}

TEST(VideoFit, AVideoIsShownWholeWhenTooMuchWouldBeLost) {
  EXPECT_EQ(videoFitFor(16.0 / 9, 4.0 / 3), VideoFit::fill);
  EXPECT_EQ(videoFitFor(9.0 / 16, 16.0 / 9), VideoFit::whole);
  EXPECT_EQ(videoFitFor(std::nullopt, 0.1), VideoFit::fill);
  EXPECT_EQ(tileCropFraction(1, std::numeric_limits<double>::infinity()), 0);
}

}  // namespace
}  // namespace room_layout
