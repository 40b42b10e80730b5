// The panels as people use them: with keys and mouse.
#include <QQuickView>

#include "providers/choices/switches.h"
#include "providers/devices/device_providers.h"
#include "providers/room_session/waiting_list.h"
#include "providers/signals/co_hosts.h"
#include "testing/meeting.h"
#include "testing/window_driver.h"
#include "ui/model/page_model.h"
#include "ui/widgets/unasked.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

QStringList complaints;
void hear(QtMsgType, const QMessageLogContext&, const QString& text) {
  if (text.contains(u".qml"_s)) complaints += text;
}

class Panels : public testing_kit::Meeting {
 protected:
  Panels() {
    complaints.clear();
    before_ = qInstallMessageHandler(hear);
    Unasked::clock() = clock;
    client->changeDevices({{u"a"_s, {}, media::DeviceKind::audioOutput, u"Headset"_s},
                           {u"b"_s, {}, media::DeviceKind::audioOutput, u"Monitor"_s}});
    token["host"] = true;
    join();
    pass(std::chrono::seconds(1));
  }
  ~Panels() override {
    view.reset();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    qInstallMessageHandler(before_);
    Unasked::clock() = std::make_shared<kit::SystemClock>();
    EXPECT_EQ(complaints, QStringList());
  }

  void show(const QString& panel, QVariantMap inputs = {}) {
    view = std::make_unique<QQuickView>();
    provideContainer(*view->engine(), container);
    inputs[u"meetingId"_s] = u"m1"_s;
    view->setInitialProperties(inputs);
    view->setResizeMode(QQuickView::SizeRootObjectToView);
    view->resize(360, 800);
    view->setSource(
        QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/RoomPanels/"_s + panel + u".qml"_s));
    view->show();
    driver().activate();
  }
  void letTwoWait() {
    service->answer = [others = service->answer](const core::HttpRequest& call) {
      if (!call.path.endsWith(u"/waiting-room"_s)) return others(call);
      kit::Json people = kit::Json::array();
      for (const auto* name : {"Ann", "Ben"})
        people.push_back({{"participantKey", name}, {"participantName", name}});
      return fake_service::FakeSender::json(200, {{"waitingParticipants", people}});
    };
    kept = container.keep(waiting);
    testing_kit::await(container.holder(waiting)->start(u"m1"_s));
    show(u"ParticipantsPanel"_s);
    pass(std::chrono::seconds(1));
  }
  auto peopleWaiting() const { return container.read(waiting).participants.size(); }
  QQuickItem* find(const QString& text) const { return driver().find(text); }
  void click(const QString& text) {
    driver().click(text);
    settle();
  }
  void press(Qt::Key key) {
    driver().press(key);
    settle();
  }
  QString focused() const { return driver().focusedText(); }

  const kit::NotifierProvider<providers::WaitingRoomParticipantsNotifier>& waiting =
      providers::waitingRoomParticipantsNotifierProvider;
  kit::Subscription kept;
  std::unique_ptr<QQuickView> view;

 private:
  testing_kit::WindowDriver driver() const { return testing_kit::WindowDriver(*view); }

  QtMessageHandler before_;
};

TEST_F(Panels, TheSettingsLeadToTheirSectionsAndBack) {
  show(u"SettingsPanel"_s);
  for (const QString& section :
       {u"Video & effects"_s, u"Audio"_s, u"Display & controls"_s, u"Screen sharing"_s}) {
    click(section);
    EXPECT_TRUE(find(u"Back"_s)) << section.toStdString();
    click(u"Back"_s);
    EXPECT_EQ(focused(), section);
  }
  press(Qt::Key_Return);
  EXPECT_FALSE(find(u"When I share"_s)) << "the mouse was last: the first key shows the row";
  press(Qt::Key_Return);
  EXPECT_TRUE(find(u"When I share"_s));
}

TEST_F(Panels, ASwitchKeepsTheKeyboardAndTurnsOthersOff) {
  show(u"SettingsPanel"_s, {{u"wish"_s, QVariantMap{{u"what"_s, u"display"_s}}}});
  click(u"Reaction"_s);
  click(u"Show reactions"_s);
  EXPECT_FALSE(container.read(providers::displayPrefsProvider).showReactions);
  click(u"Animate emojis"_s);
  EXPECT_TRUE(container.read(providers::displayPrefsProvider).animateEmojis);
  for (int i = 0; i < 20 && focused() != u"Show reactions"_s; ++i) press(Qt::Key_Tab);
  for (const bool shown : {true, false}) {
    press(Qt::Key_Space);
    EXPECT_EQ(container.read(providers::displayPrefsProvider).showReactions, shown);
  }
}

TEST_F(Panels, ADeviceThatCannotBeUsedIsNotShownAsChosen) {
  show(u"SettingsPanel"_s, {{u"wish"_s, QVariantMap{{u"what"_s, u"audio"_s}}}});
  while (view->activeFocusItem() && !view->activeFocusItem()->property("currentIndex").isValid())
    press(Qt::Key_Tab);
  auto* const speakers = view->activeFocusItem();
  ASSERT_TRUE(speakers);
  press(Qt::Key_Down);
  EXPECT_EQ(container.read(providers::selectedAudioOutputProvider), u"a"_s);
  client->failNext(u"selectAudioOutput"_s, u"gone"_s);
  press(Qt::Key_Down);
  EXPECT_EQ(speakers->property("currentIndex"), 1);
}

TEST_F(Panels, TheArrowKeysLeadThroughThePeople) {
  for (const QString& id : {u"1"_s, u"2"_s, u"3"_s})
    client->room->join({.sid = u"PA_"_s + id, .identity = id, .name = u"Person "_s + id});
  show(u"ParticipantsPanel"_s);
  settle();
  const auto identity = [&] {
    const auto* const item = view->activeFocusItem();
    return item ? item->property("identity").toString() : QString();
  };
  for (int i = 0; i < 20 && identity().isEmpty(); ++i) press(Qt::Key_Tab);
  EXPECT_EQ(identity(), u"me"_s);
  press(Qt::Key_Down);
  press(Qt::Key_Down);
  EXPECT_EQ(identity(), u"2"_s);
  press(Qt::Key_Up);
  EXPECT_EQ(identity(), u"1"_s);
  press(Qt::Key_Tab);
  EXPECT_EQ(identity(), QString()) << "one stop for all of them";
}

// As the second half of a slow double click.
TEST_F(Panels, ASecondPressOnTheOwnMicrophoneDoesNotUndoTheFirst) {
  show(u"ParticipantsPanel"_s);
  pass(std::chrono::seconds(1));
  const auto* const microphone = find(u"Unmute my audio"_s);
  ASSERT_TRUE(microphone);
  for (const auto& after : {u"Mute my audio"_s, u"Unmute my audio"_s}) {
    for (int half = 0; half < 2; ++half) {
      testing_kit::clickAt(*view, microphone->mapToScene({9, 9}).toPoint());
      settle();
    }
    EXPECT_EQ(microphone->property("text").toString(), after);
    pass(std::chrono::seconds(1));
  }
}

TEST_F(Panels, WhoeverMutesAllAsHerRoleEndsIsNotOnTheAir) {
  token["host"] = false;
  join();
  const auto roles = container.holder(providers::coHostProvider);
  roles->grant(u"me"_s);
  show(u"ParticipantsPanel"_s);
  pass(std::chrono::seconds(1));
  ASSERT_TRUE(find(u"Mute All"_s));
  const QPoint place = find(u"Mute All"_s)->mapToScene({9, 9}).toPoint();
  roles->revoke(u"me"_s);
  settle();
  view->grabWindow();  // the button takes its place
  for (const bool isMeant : {false, true}) {
    testing_kit::clickAt(*view, place);
    settle();
    EXPECT_EQ(state().isMicrophoneEnabled(), isMeant);
    pass(std::chrono::seconds(1));
  }
}

TEST_F(Panels, WhoHasSaidHisWordIsMutedWhereHeWasUnmuted) {
  token["host"] = false;
  join();
  show(u"ParticipantsPanel"_s);
  pass(std::chrono::seconds(1));
  ASSERT_TRUE(find(u"Unmute me"_s));
  const QPoint place = find(u"Unmute me"_s)->mapToScene({9, 9}).toPoint();
  for (const bool isHeard : {true, false}) {
    testing_kit::clickAt(*view, place, Qt::LeftButton, 4000);
    settle();
    EXPECT_EQ(state().isMicrophoneEnabled(), isHeard);
    pass(std::chrono::seconds(1));
  }
  client->room->permit({.canPublish = false});
  settle();
  EXPECT_FALSE(find(u"Unmute me"_s)) << "he may not speak";
}

TEST_F(Panels, KeysLetInOneAfterTheOther) {
  letTwoWait();
  const QQuickItem* last = nullptr;
  for (int left = 2; left > 0; --left) {
    // Whoever is let in takes his button with him.
    ASSERT_TRUE(testing_kit::waitUntil([&] { return !last || view->activeFocusItem() != last; }));
    const auto isSeen = [&] {
      return focused() == u"Accept"_s && view->activeFocusItem()->property("visualFocus").toBool();
    };
    for (int i = 0; i < 20 && !isSeen(); ++i) QTest::keyClick(view.get(), Qt::Key_Tab);
    last = view->activeFocusItem();
    pass(std::chrono::milliseconds(500));  // Two quick presses mean one.
    QTest::keyClick(view.get(), Qt::Key_Return);
    settle();
    EXPECT_EQ(peopleWaiting(), left - 1);
  }
}

// There his buttons stand below his name.
TEST_F(Panels, TheFirstWhoWaitsIsLetInFromASmallWindow) {
  letTwoWait();
  view->resize(300, 400);
  view->grabWindow();
  pass(std::chrono::seconds(1));
  click(u"Accept"_s);
  EXPECT_EQ(peopleWaiting(), 1);
}

TEST_F(Panels, PressesTooManyAmongThoseWhoWaitShowNobody) {
  letTwoWait();
  const auto* const accept = find(u"Accept"_s);
  const QPoint place = accept->mapToScene({accept->width() / 2, 9}).toPoint();
  const auto press = [&](int pause) {
    testing_kit::clickAt(*view, place, Qt::LeftButton, pause);
    settle();
    view->grabWindow();  // all take their places
    pass(std::chrono::seconds(1));
    return state().isMicrophoneEnabled() || state().isCameraEnabled();
  };
  for (const int left : {1, 0, 0, 0}) {
    EXPECT_FALSE(press(900));
    EXPECT_EQ(peopleWaiting(), left);
  }
  EXPECT_TRUE(press(1500)) << "he means it";
}

}  // namespace
}  // namespace ui
