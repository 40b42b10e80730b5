#include "mini_model.h"

#include "providers/choices/switches.h"
#include "providers/room_view/view_prefs.h"
#include "providers/signals/reactions.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

class MiniModelTest : public testing_kit::Meeting {
 protected:
  void enter(int others) {
    join();
    receive(others);
    settle();
    model.setSize({330, 392});
    model.startWith(container);
    settle();
  }
  QVariant fact(int row, const QByteArray& role) {
    return model.tiles()->index(row, 0).data(model.tiles()->roleNames().key(role));
  }
  QStringList shown() {
    QStringList identities;
    for (int row = 0; row < model.tiles()->rowCount(); ++row)
      identities += fact(row, "identity").toString();
    return identities;
  }
  QStringList received() const {
    QStringList cameras;
    for (const auto& person : client->room->remoteParticipants())
      for (const auto& one : person.publications)
        if (one.kind == media::TrackKind::video && one.subscribed) cameras += person.identity;
    return cameras;
  }

  MiniModel model;
};

TEST_F(MiniModelTest, ShowsTheUserAndThoseWhoSpokeLast) {
  enter(3);
  const QString me = client->room->localParticipant().identity;
  EXPECT_EQ(shown(), QStringList({me, u"1"_s, u"2"_s}));
  client->room->speak({u"3"_s});
  settle();
  EXPECT_EQ(shown(), QStringList({me, u"3"_s, u"1"_s}));
  pass(std::chrono::seconds(1));
  EXPECT_TRUE(received().contains(u"3"_s));
  client->room->speak({});
  settle();
  EXPECT_EQ(shown(), QStringList({me, u"3"_s, u"1"_s}));
}

TEST_F(MiniModelTest, WhoHidesHimselfSeesOneMore) {
  enter(3);
  container.holder(providers::roomViewPrefsProvider)->toggleHideSelfView();
  settle();
  EXPECT_EQ(shown(), QStringList({u"1"_s, u"2"_s, u"3"_s}));
}

TEST_F(MiniModelTest, ItsTilesDoWhatTheyDoOnTheStage) {
  enter(1);
  container.holder(providers::reactionsProvider)->send(u"👏"_s);
  settle();
  EXPECT_EQ(fact(0, "reaction"), u"👏"_s);
  EXPECT_EQ(fact(1, "reaction"), QString());
  container.holder(providers::displayPrefsProvider)
      ->set(&providers::DisplayPrefs::showReactions, false);
  settle();
  EXPECT_EQ(fact(0, "reaction"), QString());

  model.toggleFit(u"1"_s);
  settle();
  EXPECT_TRUE(fact(1, "fitFlipped").toBool());
}

TEST(MiniTilesTest, StandInsideTheStage) {
  for (const int count : {1, 2, 3}) {
    const auto places = placeMiniTiles(count, {330, count == 3 ? 392.0 : 292.0});
    ASSERT_EQ(places.size(), count);
    const QRectF stage(0, 0, 330, count == 3 ? 392 : 292);
    for (int i = 0; i < count; ++i) {
      EXPECT_TRUE(stage.contains(places[i])) << count;
      if (i > 0) {
        EXPECT_GE(places[i].top(), places[i - 1].bottom() + 7.9);
      }
    }
  }
}

}  // namespace
}  // namespace ui
