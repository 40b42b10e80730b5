#include "ui/room/layout/gallery_order.h"

#include "testing/testing.h"

using namespace std::chrono_literals;

namespace room_layout {
namespace {

// Ten people, the first of them the user; three on a page.
class GalleryOrderTest : public testing::Test {
 protected:
  GalleryOrderTest() {
    for (int i = 0; i < 10; ++i) people += GalleryPerson{QString::number(i), i == 0};
  }
  QString shown(int page = 0) const {
    QString sids;
    for (const int i : order.arrange(people).mid(3 * page, 3)) sids += people[i].sid;
    return sids;
  }
  auto ask(kit::Duration now, int page = 0) { return order.bringSpeaker(people, page, 3, now); }

  QList<GalleryPerson> people;
  GalleryOrder order;
};

TEST_F(GalleryOrderTest, ASpeakerComesToTheShownPageAfterAWhile) {
  people[7].speaks = true;
  EXPECT_EQ(ask(10s), 900ms);
  EXPECT_EQ(ask(10500ms), 400ms);
  EXPECT_EQ(ask(10900ms), std::nullopt);
  EXPECT_EQ(shown(), "017");
  EXPECT_EQ(shown(2), "628");

  // The next one waits longer: the page stays calm.
  people[7].speaks = false;
  people[5].speaks = true;
  ask(11s);
  EXPECT_EQ(ask(11900ms), 2s);
  EXPECT_EQ(ask(13900ms), std::nullopt);
  EXPECT_EQ(shown(), "015");
}

TEST_F(GalleryOrderTest, NobodyMovesWhileASpeakerIsInSight) {
  people[7].speaks = true;
  ask(10s);
  people[2].speaks = true;
  EXPECT_EQ(ask(11s), std::nullopt);
  people[2].speaks = false;
  EXPECT_EQ(ask(12s), 900ms);  // and the wait begins anew
}

TEST_F(GalleryOrderTest, PinnedOnesAndSpeakersKeepTheirPlace) {
  people[4].pinned = people[5].pinned = true;
  EXPECT_EQ(shown(), "450");
  people[7].speaks = true;
  ask(10s);
  EXPECT_EQ(ask(11s), std::nullopt);
  EXPECT_EQ(shown(), "450");  // the user and two pinned ones: nobody gives way
}

TEST_F(GalleryOrderTest, ATurnedPageStaysForAWhile) {
  people[7].speaks = true;
  order.pageTurned(10s);
  ask(10s, 1);
  EXPECT_EQ(ask(10900ms, 1), 1100ms);
}

TEST_F(GalleryOrderTest, WhoLeavesMakesNoHoleAndWhoComesStandsLast) {
  people[7].speaks = true;
  ask(10s);
  ask(11s);
  people.removeAt(1);
  people += GalleryPerson{"new"};
  EXPECT_EQ(shown(), "073");
  EXPECT_EQ(shown(3), "new");
}

}  // namespace
}  // namespace room_layout
