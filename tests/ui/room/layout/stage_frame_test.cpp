#include "ui/room/layout/stage_frame.h"

#include "testing/testing.h"

namespace room_layout {
namespace {

TEST(StageFrame, PeopleStandBesideOrBelow) {
  const StageShape wide{{1224, 624}, true}, row{{824, 424}, false}, column{{424, 824}, false};
  const StageParts parts{.banner = 36, .people = 3, .canCollapse = true};

  auto frame = frameStage(wide, parts);
  EXPECT_EQ(frame.banner, QRectF(12, 12, 1200, 36));
  EXPECT_EQ(frame.strip.area(), QRectF(1001, 56, 211, 556));
  EXPECT_EQ(frame.toggle, QRectF(973, 56, 20, 556));
  EXPECT_EQ(frame.main, QRectF(12, 56, 959, 556));

  frame = frameStage(row, parts);
  EXPECT_EQ(frame.strip.area().width(), 120);
  EXPECT_TRUE(frame.toggle.isEmpty());

  frame = frameStage(column, parts);
  EXPECT_EQ(frame.strip.area(), QRectF(12, 722, 400, 90));
  EXPECT_EQ(frame.main, QRectF(12, 56, 400, 658));
}

TEST(StageFrame, AStripThatWasPutAwayShowsOnlyInAColumn) {
  const StageParts parts{.people = 3, .canCollapse = true, .collapsed = true};
  EXPECT_TRUE(frameStage({{1224, 624}, true}, parts).strip.isEmpty());
  EXPECT_FALSE(frameStage({{1224, 624}, true}, parts).toggle.isEmpty());
  EXPECT_TRUE(frameStage({{824, 424}, false}, parts).strip.isEmpty());
  EXPECT_FALSE(frameStage({{424, 824}, false}, parts).strip.isEmpty());
}

TEST(StageFrame, TheLargeStripHasItsLimits) {
  const auto width = [](qreal stage) {
    return frameStage({{stage, 700}, true}, {.people = 2, .largeStrip = true}).strip.area().width();
  };
  EXPECT_EQ(width(500), 240);
  EXPECT_EQ(width(1000), 380);
  EXPECT_EQ(width(3000), 520);
}

TEST(ThumbnailStrip, TilesAreCentredUntilTheyScroll) {
  const QRectF column(0, 0, 211, 500);
  const ThumbnailStrip few(column, Qt::Vertical, 3), many(column, Qt::Vertical, 40);
  EXPECT_EQ(few.tile(0), QRectF(0, 63.5, 211, 119));
  EXPECT_EQ(few.reach(), 0);
  EXPECT_EQ(many.tile(1), QRectF(0, 127, 211, 119));
  EXPECT_EQ(many.reach(), 40 * 119 + 39 * 8 - 500);
}

TEST(ThumbnailStrip, InANarrowWindowTwoAreSeenAtOnce) {
  EXPECT_EQ(ThumbnailStrip({0, 0, 300, 90}, Qt::Horizontal, 5).tile(0).width(), 146);
  EXPECT_EQ(ThumbnailStrip({0, 0, 600, 90}, Qt::Horizontal, 5).tile(0).width(), 160);
}

TEST(ThumbnailStrip, OnlyTheTilesInSightAreShown) {
  const ThumbnailStrip strip({0, 0, 211, 500}, Qt::Vertical, 200);
  EXPECT_EQ(strip.shownAt(0), std::pair(0, 5));
  EXPECT_EQ(strip.shownAt(127 * 100), std::pair(99, 105));
  EXPECT_EQ(strip.shownAt(strip.reach()).second, 200);
}

}  // namespace
}  // namespace room_layout
