#include "providers/room_view/room_view.h"
#include "providers/room_view/view_prefs.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using providers::RoomPanel;
using providers::SettingsSection;
using enum providers::RoomPanel;

namespace {

class RoomViews : public testing::Test {
 protected:
  kit::Container container;
  std::shared_ptr<providers::RoomViewNotifier> view = container.holder(providers::roomViewProvider);
  providers::RoomView now() const { return view->state(); }
};

TEST_F(RoomViews, APanelTakesThePlaceOfTheOthersUnlessItOnlyAddsToThem) {
  view->toggle(chat);
  view->toggle(meetingInfo);
  EXPECT_EQ(now().docked, QList{meetingInfo});

  view->openDirectChat(u"u:7"_s);
  EXPECT_EQ(now().docked, (QList{meetingInfo, chat}));
  view->openSettings(SettingsSection::audio);
  EXPECT_EQ(now().docked, (QList{meetingInfo, settings}));

  view->toggle(chat);
  EXPECT_EQ(now().docked, QList{chat});
  EXPECT_EQ(now().chatPeerId.what, u"u:7"_s) << "the button brings the last conversation back";
  view->toggle(chat);
  EXPECT_TRUE(now().docked.isEmpty());
}

TEST_F(RoomViews, ANarrowWindowShowsOneSheetAndKeepsWhatWasDocked) {
  view->openDirectChat(u"u:7"_s);
  view->setWide(false);
  EXPECT_FALSE(now().isOpen(chat));
  view->toggle(chat);
  EXPECT_TRUE(now().isOpen(chat));
  EXPECT_EQ(now().chatPeerId.what, u"u:7"_s);
  view->toggle(participants);
  EXPECT_EQ(now().sheet, participants);
  view->toggle(participants);
  EXPECT_FALSE(now().sheet);

  view->setWide(true);
  EXPECT_TRUE(now().isOpen(chat));
  view->setWide(false);
  view->open(chat);
  view->close(chat);
  view->setWide(true);
  EXPECT_FALSE(now().isOpen(chat)) << "it was closed, not only hidden";
  view->open(chat);
  EXPECT_TRUE(view->closeAll());
  EXPECT_FALSE(view->closeAll());
}

TEST_F(RoomViews, TheNewestPanelStandsAloneWhereThereIsNoRoomForTwo) {
  view->open(meetingInfo);
  view->openDirectChat(u"u:7"_s);
  view->setWide(true, 1);
  EXPECT_EQ(now().beside(), QList{chat});
  EXPECT_FALSE(now().isOpen(meetingInfo));
  view->close(chat);
  EXPECT_TRUE(now().isOpen(meetingInfo));

  view->openSettings(SettingsSection::audio);
  view->setWide(true, 2);
  EXPECT_EQ(now().beside(), (QList{meetingInfo, settings}));
  view->setWide(true, 1);
  view->toggle(meetingInfo);
  EXPECT_EQ(now().docked, QList{meetingInfo}) << "nobody saw that it was open";
}

TEST_F(RoomViews, ASheetStandsBesideTheStageOnceThereIsRoom) {
  struct Case {
    QList<RoomPanel> docked;
    RoomPanel sheet;
    QList<RoomPanel> after;
  };
  const Case cases[] = {{{}, chat, {chat}},
                        {{participants}, chat, {chat}},
                        {{meetingInfo, chat}, chat, {meetingInfo, chat}}};
  for (const auto& [docked, sheet, after] : cases) {
    view->reset();
    view->setWide(true);
    for (const auto panel : docked)
      panel == chat ? view->openDirectChat(u"u:7"_s) : view->open(panel);
    view->setWide(false);
    view->open(sheet);
    view->setWide(true);
    EXPECT_FALSE(now().sheet);
    EXPECT_EQ(now().docked, after);
  }
}

TEST(RoomViewPrefs, PinsKeepTheirOrderUntilTheRoomCloses) {
  kit::Container container;
  const auto view = container.holder(providers::roomViewPrefsProvider);
  for (const auto& identity : {u"a"_s, u"b"_s, u"a"_s, u"c"_s}) view->togglePin(identity);
  view->unpin(u"nobody"_s);
  EXPECT_EQ(view->state().pinnedIdentities, (QStringList{u"b"_s, u"c"_s}));
  view->toggleFit(u"b"_s);
  view->toggleHideSelfView();
  EXPECT_TRUE(view->state().hasFlippedFit(u"b"_s));
  view->reset();
  EXPECT_EQ(view->state(), providers::RoomViewPrefs());
}

}  // namespace
