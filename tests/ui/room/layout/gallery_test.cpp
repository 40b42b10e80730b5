#include "ui/room/layout/gallery.h"

#include <algorithm>

#include "testing/testing.h"

namespace room_layout {
namespace {

using enum SmallMeeting;

const StageShape wide{{1400, 760}, true}, column{{400, 700}, false}, row{{800, 340}, false};

TEST(Gallery, AFewPeopleHaveAnArrangementOfTheirOwn) {
  struct Case {
    int shown;
    StageShape stage;
    std::optional<int> inRoom;
    SmallMeeting expected;
  };
  const Case cases[] = {
      {0, wide, 1, none},           {1, wide, 1, single},     {2, wide, 2, selfPip},
      {2, wide, {}, selfPip},       {2, wide, 3, gallery},    {3, wide, 3, gallery},
      {4, wide, 4, gallery},        {5, wide, 5, none},       {2, column, 2, topBottom},
      {3, column, 3, threeStacked}, {4, column, 4, twoByTwo}, {4, row, 4, singleRow},
  };
  for (const auto& [shown, stage, inRoom, expected] : cases)
    EXPECT_EQ(smallMeetingFor(shown, stage, inRoom), expected) << shown;
}

TEST(Gallery, APageIsDividedByItsRoomAndItsLimit) {
  struct Case {
    int people, pageSize;
    StageShape stage;
    PageGrid expected;
    int pages;
  };
  const Case cases[] = {
      {9, 9, wide, {3, 3}, 1}, {10, 9, wide, {3, 3}, 2},  {5, 4, column, {2, 2}, 2},
      {6, 4, row, {4, 1}, 2},  {30, 30, wide, {6, 5}, 1}, {200, 49, wide, {7, 7}, 5},
      {0, 9, wide, {1, 1}, 1},
  };
  for (const auto& [people, pageSize, stage, expected, pages] : cases) {
    const auto grid = pageGridFor(people, pageSize, stage);
    EXPECT_EQ(grid, expected) << people << ": " << grid.columns << "x" << grid.rows;
    EXPECT_EQ(pageCount(people, grid), pages) << people;
  }
}

// Whatever the number of people and the window: everybody is on the stage and on nobody else.
TEST(Gallery, TilesStayOnTheStageAndApart) {
  const QSizeF sizes[] = {{1400, 760}, {900, 430}, {2560, 900}, {640, 900}};
  for (const auto& size : sizes)
    for (const bool isWide : {true, false})
      for (int people = 1; people <= 49; ++people) {
        const StageShape stage{size, isWide};
        const auto small = smallMeetingFor(people, stage, 99);
        QList<bool> isLocal(people, false);
        isLocal[0] = true;
        const auto placed = small == none
                                ? placePage(people, 1, pageGridFor(people, 49, stage), stage)
                                : placeSmallMeeting(small, isLocal, size);
        ASSERT_EQ(placed.size(), people);
        const QRectF box = QRectF({}, size).adjusted(-0.01, -0.01, 0.01, 0.01);
        for (int i = 0; i < people; ++i) {
          EXPECT_TRUE(box.contains(placed[i].area)) << people << " on " << size.width();
          for (int other = 0; other < i; ++other)
            EXPECT_FALSE(
                placed[i].area.adjusted(0.01, 0.01, -0.01, -0.01).intersects(placed[other].area))
                << people << " on " << size.width();
        }
      }
}

TEST(Gallery, TheLastPageKeepsTheSizeOfTheOthers) {
  const auto grid = pageGridFor(10, 9, wide);
  EXPECT_EQ(placePage(1, 2, grid, wide)[0].area.size(), placePage(9, 2, grid, wide)[0].area.size());
}

TEST(Gallery, OfTwoPeopleTheUserHimselfFloatsInTheCorner) {
  const auto placed = placeSmallMeeting(selfPip, {true, false}, {1000, 600});
  EXPECT_EQ(placed[0], (PlacedPerson{QRectF(784, 471.5, 200, 112.5), true}));
  EXPECT_EQ(placed[1], (PlacedPerson{QRectF(0, 0, 1000, 600), false}));
  // Without himself, both are alike.
  EXPECT_EQ(placeSmallMeeting(selfPip, {false, false}, {1008, 600})[1].area,
            QRectF(508, 0, 500, 600));
}

TEST(Gallery, NoRoomIsNoReasonToFail) {
  EXPECT_EQ(solveGalleryLayout(9, {0, 0}).columns, 1);
  for (const bool isWide : {true, false}) {
    const StageShape nothing{{0, 0}, isWide};
    EXPECT_EQ(placePage(6, 1, pageGridFor(6, 9, nothing), nothing).size(), 6);
  }
}

}  // namespace
}  // namespace room_layout
