// What lies over the page of a meeting, and what lies over that.
#include <QDragEnterEvent>
#include <QMimeData>

#include "l10n/localization.h"
#include "providers/devices/room_media_values.h"
#include "providers/devices/screen_sharing.h"
#include "providers/meetings/meeting_details.h"
#include "providers/room_session/waiting_list.h"
#include "providers/room_view/room_view.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "testing/other_program.h"
#include "testing/typist.h"
#include "tools/stage/crowd.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/room/kit/room_toasts.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using providers::RoomPanel;
using testing_kit::waitUntil;

namespace {

class RoomLayers : public testing::Test {
 protected:
  explicit RoomLayers(QSize size = {1440, 900}, bool host = true, int people = 3)
      : crowd({.people = people, .cameras = 0, .joins = false, .host = host}),
        driver(crowd.container, size, u"StageRoom/RoomWindow"_s) {}
  void SetUp() override { testing_kit::await(crowd.gather()); }
  void TearDown() override { speak(u"en"_s); }

  static void speak(const QString& language) {
    l10n::Localization::instance().setChosenLanguage(language);
  }

  // Somebody knocks, and the user lets him in.
  bool lets(const QString& name) {
    bool admitted = false;
    ui::showRoomActionToast({name, ui::RoomToast::Action{u"Admit"_s, [&] { admitted = true; }}, {}},
                            std::nullopt);
    driver.click(u"Admit"_s);
    return waitUntil([&] { return admitted; });
  }

  QRectF placeOf(const QString& text) const {
    const auto* const item = driver.find(text);
    return item->mapRectToScene(item->boundingRect());
  }

  Crowd crowd;
  PageDriver driver;
};

class NarrowRoomLayers : public RoomLayers {
 protected:
  NarrowRoomLayers() : RoomLayers({420, 800}) {}
};

class GuestInHalfOfTheScreen : public RoomLayers {
 protected:
  GuestInHalfOfTheScreen() : RoomLayers({768, 800}, false) {}
};

class TwelvePeople : public RoomLayers {
 protected:
  TwelvePeople() : RoomLayers({1440, 900}, true, 12) {}

  void openMenuOf(const QString& name) {
    ASSERT_TRUE(driver.shows(name));
    testing_kit::rest();
    const auto* tile = driver.find(name);
    while (!tile->property("sid").isValid()) tile = tile->parentItem();
    testing_kit::clickAt(driver.window(), tile->mapToScene({tile->width() - 18, 18}).toPoint());
    ASSERT_TRUE(driver.shows(u"Pin"_s)) << name.toStdString();
  }
  void swipe() {
    QTest::mousePress(&driver.window(), Qt::LeftButton, {}, {1000, 300});
    for (int x = 1000; x >= 500; x -= 50) QTest::mouseMove(&driver.window(), {x, 300});
    QTest::mouseRelease(&driver.window(), Qt::LeftButton, {}, {500, 300});
  }
};

// Nine are on the first page.
TEST_F(TwelvePeople, TileMenusWorkOnEveryPage) {
  openMenuOf(u"Ivo"_s);
  crowd.speak({11});
  EXPECT_TRUE(driver.shows(u"Lea Brandt"_s)) << "she speaks";
  EXPECT_TRUE(driver.find(u"Ivo"_s) && driver.find(u"Pin"_s)) << "his menu is open";
  driver.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !driver.find(u"Pin"_s); }));

  swipe();
  openMenuOf(u"Kofi Mensah"_s);
  driver.click(u"Pin"_s);
  EXPECT_TRUE(driver.shows(u"Me (You)"_s)) << "pinned people are on the first page";
  EXPECT_TRUE(driver.find(u"Kofi Mensah"_s));
}

// Where "Unmute me" is much longer than "Invite".
TEST_F(GuestInHalfOfTheScreen, WhoPressesParticipantsOnceMoreIsNotHeard) {
  speak(u"fr"_s);
  testing_kit::rest();
  const QRectF button = placeOf(l10n::texts().meeting_participantsSection());
  const QPoint place(qRound(button.right()) - 3, qRound(button.center().y()));
  testing_kit::clickAt(driver.window(), place);
  ASSERT_TRUE(driver.shows(l10n::texts().room_unmuteMe()));
  testing_kit::rest();
  testing_kit::clickAt(driver.window(), place);
  testing_kit::rest();
  EXPECT_FALSE(crowd.container.read(providers::roomNotifierProvider).isMicrophoneEnabled());
}

TEST_F(NarrowRoomLayers, MuteAllStaysInTheSmallestWindow) {
  speak(u"ru"_s);
  driver.window().resize(300, 600);
  crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::participants);
  const QString muteAll = l10n::texts().room_muteAll();
  ASSERT_TRUE(driver.shows(muteAll));
  EXPECT_TRUE(waitUntil([&] { return placeOf(muteAll).right() <= 300 - 16; }))
      << placeOf(muteAll).right();
}

TEST_F(NarrowRoomLayers, WhoKnocksIsLetInOverAnOpenSheet) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  for (const auto panel : {RoomPanel::chat, RoomPanel::participants}) {
    view->open(panel);
    ASSERT_TRUE(
        driver.shows(panel == RoomPanel::chat ? u"To: Everyone"_s : u"In the Meeting (3)"_s));
    testing_kit::rest();
    EXPECT_TRUE(lets(u"Lena"_s));
    testing_kit::rest();
    EXPECT_TRUE(view->state().isOpen(panel));
  }
}

TEST_F(RoomLayers, AFullScreenHidesNeitherQuestionsNorTheSpaceBar) {
  crowd.shareScreen(1);
  driver.click(u"Fullscreen (or double-tap)"_s);
  ASSERT_TRUE(driver.shows(u"Exit fullscreen"_s));
  testing_kit::rest();
  EXPECT_TRUE(lets(u"Lena"_s));
  ASSERT_TRUE(driver.find(u"Exit fullscreen"_s));

  const QString onAir = u"On air — release Space to mute"_s;
  QTest::keyPress(&driver.window(), Qt::Key_Space);
  EXPECT_TRUE(driver.shows(onAir));
  QTest::keyRelease(&driver.window(), Qt::Key_Space);
  EXPECT_TRUE(waitUntil([&] { return !driver.find(onAir); }));
  EXPECT_TRUE(driver.find(u"Exit fullscreen"_s));
}

// Also one that he opens later, before he goes back to the program that he shows.
TEST_F(RoomLayers, AWhiteboardSaysThatItHidesTheUsersOwnScreen) {
  const auto sharing = crowd.container.read(providers::screenSharingProvider);
  const QString note = l10n::texts().room_shareHidden();
  testing_kit::await(sharing->setScreenShareEnabled(true, u"s1"_s));
  crowd.container.holder(providers::whiteboardNotifierProvider(u"m1"_s))
      ->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
  EXPECT_TRUE(driver.shows(note));
  testing_kit::await(sharing->setScreenShareEnabled(false));
  EXPECT_TRUE(waitUntil([&] { return !driver.find(note) && driver.find(u"Whiteboard"_s); }));
}

TEST_F(RoomLayers, WhoeverGoesOnPressingWhereHeLetsPeopleInIsNotHeard) {
  const testing_kit::Typist typist;
  QStringList done;
  for (const auto& name : {u"Lena"_s, u"Ivan"_s})
    ui::showRoomActionToast({name, ui::RoomToast::Action{u"Admit"_s, [&, name] { done += name; }}},
                            std::nullopt);
  ASSERT_TRUE(driver.shows(u"Admit"_s));
  typist.pause();
  const QPoint place = placeOf(u"Admit"_s).center().toPoint();
  const auto press = [&](int pause) {
    testing_kit::clickAt(driver.window(), place, Qt::LeftButton, pause);
    typist.pause();
    return done;
  };
  EXPECT_EQ(press(2000), QStringList{u"Lena"_s});
  EXPECT_EQ(press(1000), QStringList{u"Lena"_s}) << "the next notice has come under the pointer";
  EXPECT_EQ(press(1000), QStringList({u"Lena"_s, u"Ivan"_s})) << "he has read it";
}

// A fast one presses no button at all.
TEST_F(NarrowRoomLayers, ASlowDoubleClickBesideAPanelDoesNotLeave) {
  const testing_kit::Typist typist;
  const auto view = crowd.container.holder(providers::roomViewProvider);
  const QPoint leave = placeOf(u"Leave"_s).center().toPoint();
  view->open(RoomPanel::chat);
  ASSERT_TRUE(driver.shows(u"To: Everyone"_s));
  const auto* sheet = driver.find(u"To: Everyone"_s);
  while (!sheet->inherits("QQuickPopupItem")) sheet = sheet->parentItem();
  ASSERT_TRUE(waitUntil([&] { return sheet->parent()->property("settled").toBool(); }));
  testing_kit::clickAt(driver.window(), leave);
  ASSERT_TRUE(waitUntil([&] { return !driver.find(u"To: Everyone"_s); }));
  testing_kit::clickAt(driver.window(), leave, Qt::LeftButton, 500);
  testing_kit::rest();
  EXPECT_FALSE(driver.find(u"End Meeting for All"_s));
  typist.pause();
  testing_kit::clickAt(driver.window(), leave);
  EXPECT_TRUE(driver.shows(u"End Meeting for All"_s));
}

TEST_F(RoomLayers, ANoticeIsAnsweredWithTheKeyboardToo) {
  bool admitted = false;
  ui::showRoomActionToast(
      {u"Lena"_s, ui::RoomToast::Action{u"Admit"_s, [&] { admitted = true; }}, {}}, std::nullopt);
  ASSERT_TRUE(driver.shows(u"Admit"_s));
  for (int i = 0; i < 60 && driver.focusedText() != u"Admit"_s; ++i) driver.press(Qt::Key_Tab);
  driver.press(Qt::Key_Return);
  EXPECT_TRUE(admitted);
}

TEST_F(RoomLayers, ANoticeLeavesTheHeaderBesideAPanelFree) {
  crowd.client->room->record(true);
  crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::chat);
  driver.window().resize(900, 700);
  ASSERT_TRUE(driver.shows(u"REC"_s));
  ui::showRoomActionToast({u"Recording is on"_s, {}, {}});
  ASSERT_TRUE(driver.shows(u"Recording is on"_s));
  EXPECT_TRUE(waitUntil([&] {
    const auto notice = placeOf(u"Recording is on"_s);
    return notice.top() > placeOf(u"REC"_s).bottom() && notice.right() < 540;
  }));
}

// Also when the meeting begins, or is known, long after the user has come.
TEST_F(RoomLayers, TheLeaveButtonShowsWhetherItAsks) {
  const auto button = [&] {
    const auto* const explanation = driver.find(u"Leave"_s);
    return explanation ? explanation->parentItem() : nullptr;
  };
  const auto asks = [&] { return button() && button()->property("showChevron").toBool(); };
  const auto details = crowd.container.holder(providers::meetingDetailsNotifierProvider(u"m1"_s));
  const auto usual = crowd.service->answer;
  for (const int width : {1440, 420}) {
    driver.window().resize(width, 800);
    ASSERT_TRUE(waitUntil(asks)) << width;
    const auto* const before = button();
    for (const bool hasBegun : {false, true}) {
      crowd.service->answer = [usual, hasBegun](const core::HttpRequest& call) {
        auto answer = usual(call);
        if (!hasBegun) answer.body.replace("STARTED", "SCHEDULED");
        return answer;
      };
      testing_kit::await(details->loadMeetingDetails());
      EXPECT_EQ(asks(), hasBegun) << width;
    }
    EXPECT_EQ(button(), before) << "a new one would have lost the keyboard";
  }
}

TEST_F(RoomLayers, TheControlsHaveRoomBesideEveryPanelThatIsOpen) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  view->open(RoomPanel::meetingInfo);
  view->openDirectChat(u"u:2"_s);
  const QStringList controls{u"Video Settings"_s, u"Participants"_s, u"Chat"_s, u"More"_s,
                             u"Leave"_s};
  for (const int width : {900, 1150, 1260, 1440}) {
    driver.window().resize(width, 700);
    EXPECT_TRUE(waitUntil([&] {
      qreal free = 0;
      for (const auto& control : controls) {
        if (!driver.find(control)) return false;
        const QRectF place = placeOf(control);
        if (place.left() < free) return false;
        free = place.right();
      }
      return free < width - (width < 1260 ? 360 : 720);
    })) << width;
  }
}

TEST_F(RoomLayers, TheSmallWindowFindsRoomForWhoWaits) {
  static QStringList complaints;
  complaints.clear();
  auto* const before =
      qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) {
        if (text.contains(u"Binding loop")) complaints += text;
      });
  const auto others = crowd.service->answer;
  crowd.service->answer = [others](const core::HttpRequest& call) {
    if (!call.path.endsWith(u"/waiting-room")) return others(call);
    const kit::Json kim{{"participantKey", "g:1"}, {"participantName", "Kim"}};
    const kit::Json lee{{"participantKey", "g:2"}, {"participantName", "Lee"}};
    return fake_service::FakeSender::json(200,
                                          {{"waitingParticipants", kit::Json::array({kim, lee})}});
  };
  crowd.container.set(providers::pipModeProvider, true);
  driver.window().resize(330, 400);
  testing_kit::await(
      crowd.container.holder(providers::waitingRoomParticipantsNotifierProvider)->load());
  EXPECT_TRUE(driver.shows(u"Lee entered the waiting room"_s));
  ui::showRoomActionToast({u"Recording is on"_s, {}, {}});
  ASSERT_TRUE(driver.shows(u"Recording is on"_s));
  EXPECT_TRUE(waitUntil([&] {
    return placeOf(u"Recording is on"_s).top() >=
           placeOf(u"Lee entered the waiting room"_s).bottom();
  }));
  const auto* const focused = driver.window().activeFocusItem();
  driver.click(u"Admit"_s);
  EXPECT_EQ(driver.window().activeFocusItem(), focused) << "who types on lets in the next one";
  EXPECT_TRUE(driver.shows(u"Kim entered the waiting room"_s)) << "the next one is named, too";
  qInstallMessageHandler(before);
  EXPECT_EQ(complaints, QStringList());
}

TEST_F(RoomLayers, TheSmallWindowSaysWhatHasGone) {
  crowd.container.set(providers::pipModeProvider, true);
  driver.window().resize(330, 400);
  kit::happened(crowd.container, providers::cameraLostProvider);
  EXPECT_TRUE(driver.shows(l10n::texts().room_cameraTurnedOff()));

  const QString name = u"Maximiliana "_s.repeated(60) + u"Roe"_s;
  ui::showRoomActionToast({name, {}, {}});
  ASSERT_TRUE(driver.shows(name));
  EXPECT_TRUE(
      waitUntil([&] { return placeOf(name).bottom() < placeOf(u"Leave meeting"_s).top(); }));
}

// The large one comes back with the question right below the pointer.
TEST_F(RoomLayers, WhoPressesLeaveTwiceInTheSmallWindowDoesNotEndTheMeetingForAll) {
  const testing_kit::Typist typist;
  const QString end = u"End Meeting for All"_s;
  const QSize large = driver.window().size();
  driver.click(u"Leave"_s);
  ASSERT_TRUE(driver.shows(end));
  typist.pause();
  const QPoint place = placeOf(end).center().toPoint();
  driver.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !driver.find(end); }));

  crowd.container.set(providers::pipModeProvider, true);
  const QString leave = u"Leave meeting"_s;
  ASSERT_TRUE(driver.shows(leave));
  driver.window().resize(place.x() + 50, place.y() + 36);
  ASSERT_TRUE(waitUntil([&] { return placeOf(leave).contains(place); }));
  const auto press = [&](int pause) {
    testing_kit::clickAt(driver.window(), place, Qt::LeftButton, pause);
    driver.window().resize(large);
    typist.pause();
    return crowd.service->count(u"/meetings/m1/end"_s);
  };
  press(2000);
  ASSERT_TRUE(driver.shows(end));
  EXPECT_EQ(press(1000), 0);
  EXPECT_EQ(press(1000), 1) << "he has read it";
}

TEST_F(RoomLayers, AQuestionBringsTheLargeWindowBack) {
  crowd.container.set(providers::pipModeProvider, true);
  auto answer = ui::showAppConfirm(u"Remove?"_s, {}, u"Remove"_s);
  EXPECT_TRUE(waitUntil([&] { return !crowd.container.read(providers::pipModeProvider); }));
  EXPECT_TRUE(driver.shows(u"Remove?"_s));
  EXPECT_FALSE(answer.isFinished());
}

TEST_F(RoomLayers, FilesHeldOverTheSmallWindowFindTheChat) {
  crowd.container.set(providers::pipModeProvider, true);
  ASSERT_TRUE(driver.shows(u"Leave meeting"_s));
  QMimeData files;
  files.setUrls({QUrl(u"file:///notes.txt"_s)});
  QDragEnterEvent enter({100, 100}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
  QCoreApplication::sendEvent(&driver.window(), &enter);
  EXPECT_TRUE(waitUntil([&] { return !crowd.container.read(providers::pipModeProvider); }));
  EXPECT_TRUE(crowd.container.read(providers::roomViewProvider).isOpen(RoomPanel::chat));
}

// In half of a screen the panel's buttons lie below those of the invitation.
TEST_F(GuestInHalfOfTheScreen, WhoClosesTheInvitationTwiceIsNotHeard) {
  crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::participants);
  driver.click(u"Invite"_s);
  ASSERT_TRUE(driver.shows(u"Done"_s));
  testing_kit::rest();
  const QPoint place = placeOf(u"Done"_s).center().toPoint();
  for (int press = 0; press < 2; ++press) {
    testing_kit::clickAt(driver.window(), place);
    testing_kit::rest();
  }
  EXPECT_FALSE(driver.find(u"Done"_s));
  EXPECT_FALSE(crowd.container.read(providers::roomNotifierProvider).isMicrophoneEnabled());
}

// He may take it for the next meeting. A foreign name must not turn the sentence around.
TEST_F(RoomLayers, WhatIsReadLaterTellsOfWhichMeetingItIs) {
  const auto& toasts = ui::Toasts::instance();
  speak(u"ar"_s);
  const auto usual = qScopeGuard([] { ui::hideAppToast(); });
  ui::hideAppToast();  // of other meetings
  testing_kit::useAnotherProgram(true);
  crowd.client->room->end(media::DisconnectReason::roomDeleted);
  const QString ended = l10n::texts().room_meetingEndedByHostSnack();
  ASSERT_TRUE(waitUntil([&] { return toasts.message() == ended; }));
  testing_kit::useAnotherProgram(false);
  EXPECT_TRUE(toasts.message().endsWith(u"Design review: "_s + ended));
  EXPECT_TRUE(toasts.message().front().isDigit()) << "the day";
  EXPECT_TRUE(toasts.message().isRightToLeft());
}

}  // namespace
