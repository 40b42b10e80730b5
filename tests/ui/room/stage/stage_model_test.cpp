#include "stage_model.h"

#include <QSignalSpy>

#include "providers/choices/switches.h"
#include "providers/room_view/room_view.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

class StageModelTest : public testing_kit::Meeting {
 protected:
  void enter(int others) {
    join();
    receive(others);
    settle();
    model.setProperty("meetingId", u"m1"_s);
    model.setSize({1440, 760});
    model.startWith(container);
    settle();
    session->refreshTrackState();
    settle();
  }
  QVariant tile(int row, const QByteArray& role) {
    return model.tiles()->data(model.tiles()->index(row, 0), model.tiles()->roleNames().key(role));
  }
  int camerasReceived() const {
    int count = 0;
    for (const auto& person : client->room->remoteParticipants())
      for (const auto& one : person.publications)
        count += one.kind == media::TrackKind::video && one.subscribed;
    return count;
  }

  StageModel model;
};

TEST_F(StageModelTest, CostsWhatIsShownAndNotWhoIsThere) {
  enter(200);
  EXPECT_EQ(model.tiles()->rowCount(), 9);
  EXPECT_EQ(camerasReceived(), 8);
  EXPECT_EQ(model.pages(), 23);

  const auto view = container.holder(providers::roomViewProvider);
  EXPECT_EQ(view->state().pageCount, 23);
  view->toggleMode();
  settle();
  EXPECT_EQ(view->state().pageCount, 1) << "no dots where there are no pages";
}

TEST_F(StageModelTest, OneWhoBeginsToSpeakChangesOneTile) {
  enter(8);
  QSignalSpy changes(model.tiles(), &QAbstractItemModel::dataChanged);
  QSignalSpy rebuilt(model.tiles(), &QAbstractItemModel::rowsInserted);
  client->room->speak({u"3"_s});
  settle();
  ASSERT_EQ(changes.count(), 1);
  EXPECT_EQ(changes[0][0].toModelIndex().row(), 3);
  EXPECT_EQ(changes[0][2].value<QList<int>>(), QList{model.tiles()->roleNames().key("speaking")});
  EXPECT_EQ(rebuilt.count(), 0);
}

TEST_F(StageModelTest, TilesStayWhenTheStageTurnsToSomethingElse) {
  enter(5);
  QSignalSpy removed(model.tiles(), &QAbstractItemModel::rowsRemoved);
  container.holder(providers::roomViewProvider)->toggleMode();
  settle();
  EXPECT_EQ(model.kind(), StageModel::Speaker);
  client->room->offer(u"2"_s, {.sid = u"screen"_s,
                               .kind = media::TrackKind::video,
                               .source = media::TrackSource::screenShare});
  settle();
  EXPECT_EQ(model.kind(), StageModel::Presentation);
  EXPECT_EQ(model.sharedScreen().name, u"Person 2"_s);
  EXPECT_EQ(model.tiles()->rowCount(), 6);
  EXPECT_EQ(removed.count(), 0);
}

TEST_F(StageModelTest, EachScreenOfAnotherOpensOverEverythingWhenThatWasWantedAsItCame) {
  enter(3);
  QSignalSpy opened(&model, &StageModel::fullscreenWanted);
  const auto share = [&](const QString& identity) {
    client->room->offer(identity, {.sid = u"screen "_s + identity,
                                   .kind = media::TrackKind::video,
                                   .source = media::TrackSource::screenShare});
    settle();
  };
  share(u"1"_s);
  container.holder(providers::screenSharePrefsProvider)
      ->set(&providers::ScreenSharePrefs::enterFullscreenOnView, true);
  settle();
  EXPECT_EQ(opened.count(), 0) << "he is among the settings";
  share(u"2"_s);
  EXPECT_EQ(opened.count(), 1);
  client->room->speak({u"3"_s});
  settle();
  EXPECT_EQ(opened.count(), 1);
}

TEST_F(StageModelTest, ASharedVideoHasTheStageUntilItEnds) {
  enter(2);
  const auto video = container.holder(providers::sharedMediaNotifierProvider(u"m1"_s));
  video->onSession({.provider = u"file"_s,
                    .sourceId = u"film"_s,
                    .title = u"Launch"_s,
                    .state = u"paused"_s,
                    .controllerChatId = u"u:1"_s});
  settle();
  EXPECT_EQ(model.kind(), StageModel::SharedMedia);
  EXPECT_EQ(model.title(), u"Launch"_s);
  EXPECT_TRUE(model.mayEnd());
  client->room->end(media::DisconnectReason::duplicateIdentity);
  settle();
  EXPECT_NE(model.kind(), StageModel::SharedMedia) << "nobody sees it, and all would hear it";
  join();
  settle();
  EXPECT_EQ(model.kind(), StageModel::SharedMedia);
  model.end(StageModel::SharedMedia);
  settle();
  EXPECT_EQ(model.kind(), StageModel::Gallery);
}

TEST_F(StageModelTest, AScreenGoesBeforeABoardThatNobodyPresentCanEnd) {
  enter(2);
  const auto board = container.holder(providers::whiteboardNotifierProvider(u"m1"_s));
  board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s, .openedByChatId = u"u:7"_s});
  client->room->offer(u"1"_s, {.sid = u"screen"_s,
                               .kind = media::TrackKind::video,
                               .source = media::TrackSource::screenShare});
  pass(10s);
  EXPECT_EQ(model.kind(), StageModel::Whiteboard) << "the host may have lost his line only";
  pass(10s);
  EXPECT_EQ(model.kind(), StageModel::Presentation);
  client->room->withdraw(u"1"_s, u"screen"_s);
  settle();
  EXPECT_EQ(model.kind(), StageModel::Whiteboard);
}

TEST_F(StageModelTest, AHostEndsTheVideoOfAnybody) {
  token["host"] = true;
  enter(1);
  container.holder(providers::sharedMediaNotifierProvider(u"m1"_s))
      ->onSession({.provider = u"file"_s,
                   .sourceId = u"film"_s,
                   .state = u"playing"_s,
                   .controllerChatId = u"u:7"_s});
  settle();
  EXPECT_TRUE(model.mayEnd());
}

TEST_F(StageModelTest, WhoIsOutOfSightSendsNoPicture) {
  enter(20);
  model.turnPage(1);
  pass(1s);
  const auto hidden = client->calls().filter(u" nowhere"_s).size();
  EXPECT_EQ(hidden, 8) << "the page that was left";
  EXPECT_EQ(camerasReceived() - hidden, 9);
  EXPECT_EQ(container.read(providers::roomViewProvider).pageIndex, 1);
  model.turnPage(5);  // there is none
  settle();
  EXPECT_EQ(model.page(), 1);
}

TEST_F(StageModelTest, NobodyIsFilmedBehindAScreenThatFillsTheWindow) {
  enter(3);
  const auto toldSince = [&](auto change) {
    client->calls().clear();
    change();
    settle();
    pass(1s);
    return client->calls().filter(u"setShown"_s);
  };
  EXPECT_EQ(toldSince([&] { model.setCovered(true); }).filter(u" nowhere"_s).size(), 3);
  const QStringList back = toldSince([&] { model.setCovered(false); });
  EXPECT_EQ(back.size(), 3);
  EXPECT_EQ(back.filter(u" nowhere"_s).size(), 0);
}

TEST_F(StageModelTest, WhoSendsWhatNobodyCanDecryptIsSaidToDoSo) {
  enter(1);
  EXPECT_FALSE(tile(1, "encrypted").toBool());
  client->room->offer(u"1"_s, {.sid = u"secret"_s,
                               .kind = media::TrackKind::audio,
                               .source = media::TrackSource::microphone,
                               .encrypted = true});
  settle();
  EXPECT_TRUE(tile(1, "encrypted").toBool());
}

TEST_F(StageModelTest, ArabicStagesAreMirrored) {
  enter(1);
  const auto before = tile(0, "place").toRectF();
  model.setMirrored(true);
  const auto after = tile(0, "place").toRectF();
  EXPECT_DOUBLE_EQ(after.left(), 1440 - before.right());
  EXPECT_EQ(after.size(), before.size());
}

}  // namespace
}  // namespace ui
