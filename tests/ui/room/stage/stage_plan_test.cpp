// Who stands on the stage, without a meeting around it.
#include "focus_stage.h"
#include "gallery_pages.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using room_layout::StageKind;

FocusStage::People crowd(int count) {
  FocusStage::People people;
  for (int i = 0; i < count; ++i) people += {.sid = QString::number(i), .isLocal = i == 0};
  return people;
}

QList<int> who(const StagePlan& plan, bool inSightOnly = false) {
  QList<int> result;
  for (const auto& one : plan.people)
    if (one.inSight || !inSightOnly) result += one.index;
  return result;
}

const GalleryPages::Options wide{.stage = {{1440, 760}, true}, .pageSize = 9};

TEST(GalleryPages, OnlyTheShownPageIsThere) {
  GalleryPages pages;
  const auto people = crowd(200);
  EXPECT_EQ(who(pages.arrange(people, wide)), (QList{0, 1, 2, 3, 4, 5, 6, 7, 8}));

  // The old page leaves to the left while the new one comes.
  pages.showNeighbour(1);
  EXPECT_EQ(pages.arrange(people, wide).people[9].area.left(),
            pages.arrange(people, wide).people[0].area.left() + 1440);
  pages.turn(1, 0s);
  auto plan = pages.arrange(people, wide);
  EXPECT_EQ(plan.page, 1);
  EXPECT_EQ(who(plan, true), (QList{9, 10, 11, 12, 13, 14, 15, 16, 17}));
  EXPECT_LT(plan.people.last().area.right(), 0);
  pages.endTurn();
  EXPECT_EQ(pages.arrange(people, wide).people.size(), 9);
}

TEST(GalleryPages, APageThatEndsGivesWayToTheLastOne) {
  GalleryPages pages;
  pages.arrange(crowd(30), wide);
  for (int i = 0; i < 5; ++i) {
    pages.turn(1, 0s);
    pages.arrange(crowd(30), wide);
  }
  EXPECT_EQ(pages.arrange(crowd(30), wide).page, 3);
  EXPECT_EQ(pages.arrange(crowd(11), wide).page, 1);
  EXPECT_EQ(pages.arrange(crowd(4), wide).pages, 1);
}

TEST(GalleryPages, TheArrowsStayWhereTheyAreOnEveryPage) {
  GalleryPages pages;
  for (const int people : {10, 12, 14, 17}) {
    SCOPED_TRACE(people);
    const qreal first = pages.arrange(crowd(people), wide).arrowsAt;
    pages.turn(1, 0s);
    EXPECT_DOUBLE_EQ(pages.arrange(crowd(people), wide).arrowsAt, first);
    pages.turn(-1, 0s);
  }
}

TEST(FocusStage, TheLastSpeakerHasTheStageUntilHeLeaves) {
  FocusStage stage;
  const FocusStage::Options options{.stage = {{1440, 760}, true}};
  auto people = crowd(5);
  EXPECT_EQ(who(stage.arrange(people, options)).first(), 0);
  people[3].speaks = people[4].speaks = true;
  EXPECT_EQ(who(stage.arrange(people, options)).first(), 3);
  people[3].speaks = people[4].speaks = false;
  EXPECT_EQ(who(stage.arrange(people, options)).first(), 3);
  people.removeAt(3);
  EXPECT_EQ(who(stage.arrange(people, options)).first(), 0);
}

TEST(FocusStage, PinnedPeopleShareTheStage) {
  FocusStage stage;
  FocusStage::Options options{.stage = {{1440, 760}, true}, .pinned = {4, 2}};
  const auto plan = stage.arrange(crowd(5), options);
  EXPECT_EQ(who(plan), (QList{4, 2, 0, 1, 3}));
  EXPECT_TRUE(plan.frame.main.contains(plan.people[1].area));
  EXPECT_TRUE(plan.frame.strip.area().contains(plan.people[2].area));
}

TEST(FocusStage, OfALongStripOnlyWhatIsInSightIsThere) {
  FocusStage stage;
  const FocusStage::Options options{.kind = StageKind::presentation, .stage = {{1440, 760}, true}};
  const auto people = crowd(200);
  EXPECT_LT(who(stage.arrange(people, options)).size(), 9);
  stage.scrollTo(1e6);
  const auto plan = stage.arrange(people, options);
  EXPECT_EQ(plan.people.last().index, 199);
  EXPECT_LT(plan.people.size(), 9);
  stage.toggleStrip();
  EXPECT_TRUE(stage.arrange(people, options).people.isEmpty());
}

}  // namespace
}  // namespace ui
