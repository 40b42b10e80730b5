// What a screen reader finds on the page of a meeting.
#include <QAccessible>

#include "providers/room_session/hand_raise.h"
#include "providers/room_view/room_view.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "tools/stage/crowd.h"
#include "ui/pages/auth/page_driver.h"

using namespace Qt::StringLiterals;
using providers::RoomPanel;
using testing_kit::waitUntil;

namespace {

class ScreenReader : public testing::Test {
 protected:
  void SetUp() override {
    QAccessible::setActive(true);
    driver.emplace(crowd.container, QSize(1440, 900), u"StageRoom/RoomWindow"_s);
    testing_kit::await(crowd.gather());
  }
  // Everything it can come to, one below the other.
  QList<QAccessibleInterface*> everything() {
    QList<QAccessibleInterface*> all{QAccessible::queryAccessibleInterface(&driver->window())};
    for (qsizetype i = 0; i < all.size(); ++i)
      for (int child = 0; child < all[i]->childCount(); ++child)
        if (auto* const one = all[i]->child(child); !one->state().invisible) all += one;
    return all;
  }
  QAccessibleInterface* find(const QString& name) {
    for (auto* const one : everything())
      if (one->text(QAccessible::Name) == name) return one;
    return nullptr;
  }

  Crowd crowd{{.people = 4, .cameras = 0, .joins = false}};
  std::optional<PageDriver> driver;
};

TEST_F(ScreenReader, FindsNothingWithoutAName) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  for (const auto panel : {RoomPanel::participants, RoomPanel::meetingInfo,
                           RoomPanel::meetingOptions, RoomPanel::chat, RoomPanel::settings}) {
    view->open(panel);
    testing_kit::deliverEvents();
    const auto all = everything();
    EXPECT_GT(all.size(), 25);
    for (auto* const one : all.sliced(1))
      EXPECT_FALSE(one->text(QAccessible::Name).isEmpty())
          << static_cast<int>(panel) << ": " << one->object()->metaObject()->className();
  }
}

TEST_F(ScreenReader, HearsWhereTheMeetingStands) {
  crowd.speak({1});
  EXPECT_TRUE(waitUntil([&] { return find(u"Ben Okafor, Speaking"_s); }));
  EXPECT_TRUE(waitUntil([&] { return find(u"Checking…"_s) || find(u"Excellent"_s); }));
  EXPECT_TRUE(waitUntil([&] {
    return std::ranges::any_of(everything(), [](auto* one) {
      return one->text(QAccessible::Name).startsWith(u"Duration: 00:"_s);
    });
  }));
}

QStringList heard;
void hear(QAccessibleEvent* event) {
  if (event->type() == QAccessible::ObjectShow)
    heard += event->accessibleInterface()->text(QAccessible::Name);
}

TEST_F(ScreenReader, HearsHowTheOwnHandStands) {
  if (!QAccessible::isActive()) GTEST_SKIP() << "nobody is told of changes here";
  const auto before = QAccessible::installUpdateHandler(hear);
  for (const bool isRaised : {true, false}) {
    crowd.container.set(providers::localHandRaisedProvider, isRaised);
    const QString told = isRaised ? u"Your hand is raised"_s : u"Your hand is lowered"_s;
    EXPECT_TRUE(waitUntil([&] { return heard.contains(told); }));
  }
  QAccessible::installUpdateHandler(before);
}

TEST_F(ScreenReader, HearsWhatIsOnAndWhatIsChosen) {
  crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::participants);
  crowd.container.holder(providers::whiteboardNotifierProvider(u"m1"_s))
      ->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
  struct Case {
    QString name;
    bool on;
  };
  for (const auto& [name, on] : {Case{u"Microphone, Ben Okafor"_s, true},
                                 Case{u"Microphone, Dmitri"_s, false},
                                 Case{u"Pen"_s, true},
                                 Case{u"Eraser"_s, false}}) {
    ASSERT_TRUE(waitUntil([&] { return find(name); })) << name.toStdString();
    EXPECT_TRUE(find(name)->state().checkable) << name.toStdString();
    EXPECT_EQ(find(name)->state().checked, on) << name.toStdString();
  }
}

}  // namespace
