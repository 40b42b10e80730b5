#include "platform/desktop/mini_window.h"

#include <qpa/qwindowsysteminterface.h>
#include <QScreen>
#include <QTimer>

#include "platform/desktop/frame_to_come.h"
#include "platform/desktop/monitor.h"
#include "platform/desktop/window_control.h"
#include "platform/secrets_question.h"
#include "testing/testing.h"

using namespace std::chrono_literals;

namespace {

TEST(MiniWindowTest, IsAsHighAsItsTilesNeed) {
  const std::pair<int, QSize> cases[] = {
      {0, {330, 400}}, {1, {330, 400}}, {2, {330, 400}}, {3, {330, 500}}, {50, {330, 500}}};
  for (const auto& [tiles, size] : cases) EXPECT_EQ(platform::miniWindowSize(tiles), size) << tiles;
}

class MiniWindowFormTest : public testing::Test {
 protected:
  void open(QSize size) {
    window.setMinimumSize({280, 400});
    window.resize(size);
    window.show();
    mini.emplace(window);
  }
  bool hasKeyboard() const { return QGuiApplication::focusWindow() == &window; }
  static void loseKeyboard() {
#if QT_VERSION < QT_VERSION_CHECK(6, 7, 0)
    QWindowSystemInterface::handleWindowActivated(nullptr);
#else
    QWindowSystemInterface::handleFocusWindowChanged(nullptr);
#endif
    QWindowSystemInterface::flushWindowSystemEvents();
  }

  QWindow window;
  std::optional<platform::MiniWindow> mini;
};

TEST_F(MiniWindowFormTest, GivesTheWindowBackAsItWas) {
  open({1024, 768});
  mini->enter(1);
  mini->enter(3);
  EXPECT_EQ(window.size(), QSize(330, 500));
  EXPECT_TRUE(window.flags().testFlag(Qt::WindowStaysOnTopHint));
  mini->exit();
  EXPECT_EQ(window.size(), QSize(1024, 768));
  EXPECT_EQ(window.minimumSize(), QSize(280, 400));
  EXPECT_FALSE(window.flags().testFlag(Qt::WindowStaysOnTopHint));
  EXPECT_FALSE(window.flags().testFlag(Qt::FramelessWindowHint));
}

TEST_F(MiniWindowFormTest, ComesIntoSightAboveOtherProgramsUntilTheUserTurnsToIt) {
  open({1024, 768});
  const auto isOnTop = [&] { return window.flags().testFlag(Qt::WindowStaysOnTopHint); };
  const auto turnTo = [](QWindow& one) {
    one.requestActivate();
    return testing_kit::waitUntil([&] { return QGuiApplication::focusWindow() == &one; });
  };
  const auto comeIntoSight = [&] {
    {
      QWindow other;
      other.show();
      ASSERT_TRUE(turnTo(other));
    }
    ASSERT_FALSE(QGuiApplication::focusWindow());
    mini->comeIntoSight();
    EXPECT_EQ(window.size(), QSize(1024, 768));
    EXPECT_TRUE(isOnTop());
  };
  for (const bool wasSmall : {true, false}) {
    if (wasSmall) mini->enter(1);
    comeIntoSight();
    EXPECT_TRUE(turnTo(window));
    EXPECT_FALSE(isOnTop()) << wasSmall;
  }
  mini->comeIntoSight();
  EXPECT_FALSE(isOnTop()) << "the user looks at it";

  comeIntoSight();
  mini->enter(1);
  EXPECT_TRUE(turnTo(window));
  EXPECT_TRUE(isOnTop()) << "it is small again";
  mini->exit();
  EXPECT_FALSE(isOnTop());
  comeIntoSight();
  bool isLeft = false, isSettled = false;
  QObject::connect(&*mini, &platform::MiniWindow::leftBehind, [&] { isLeft = true; });
  Q_EMIT qGuiApp->focusWindowChanged(nullptr);
  QTimer::singleShot(300ms, &window, [&] { isSettled = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isSettled; }));
  EXPECT_FALSE(isLeft) << "the small window would take away what nobody has read";
  mini.reset();
  EXPECT_FALSE(isOnTop()) << "the meeting is over";
}

TEST_F(MiniWindowFormTest, StaysLargeWhileAFileForItIsLookedUpElsewhere) {
  open({1024, 768});
  bool isLeft = false, isSettled = false;
  QObject::connect(&*mini, &platform::MiniWindow::leftBehind, [&] { isLeft = true; });
  QWindow choice;
  choice.setTransientParent(&window);
  choice.show();
  {
    QWindow other;
    other.show();
    other.requestActivate();
    ASSERT_TRUE(testing_kit::waitUntil([&] { return QGuiApplication::focusWindow() == &other; }));
  }
  Q_EMIT qGuiApp->focusWindowChanged(nullptr);
  QTimer::singleShot(300ms, &window, [&] { isSettled = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isSettled; }));
  EXPECT_FALSE(isLeft);
  choice.hide();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return isLeft; }));
}

// As GNOME does it: the keyboard goes, the window counts as minimised, is hidden and comes back.
TEST_F(MiniWindowFormTest, HasTheKeyboardAgainWithItsFrame) {
  open({1024, 768});
  int departures = 0;
  QObject::connect(&*mini, &platform::MiniWindow::leftBehind, [&] { ++departures; });
  window.requestActivate();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return hasKeyboard(); }));
  const QPointer frame(new platform::FrameToCome(window));
  loseKeyboard();
  window.setWindowStates(Qt::WindowMinimized);
  window.hide();
  // Timers come in their order: by then the loss was looked at.
  const auto settle = [&] {
    bool isSettled = false;
    QTimer::singleShot(300ms, &window, [&] { isSettled = true; });
    return testing_kit::waitUntil([&] { return isSettled; });
  };
  ASSERT_TRUE(settle());
  window.setWindowStates(Qt::WindowNoState);
  window.show();
  loseKeyboard();  // This platform gives it to every new window.
  EXPECT_TRUE(testing_kit::waitUntil([&] { return hasKeyboard() && !frame; }));
  {
    const platform::SecretsQuestion question;
    loseKeyboard();
    ASSERT_TRUE(settle());
    EXPECT_EQ(departures, 0) << "the desktop may ask for a password";
  }
  EXPECT_TRUE(testing_kit::waitUntil([&] { return departures == 1; })) << "the user has gone";
}

// Whoever clicks a notice is in another program until then.
TEST_F(MiniWindowFormTest, ComesToTheFrontWithItsFrame) {
  open({1024, 768});
  loseKeyboard();
  const QPointer frame(new platform::FrameToCome(window, Qt::WindowMaximized));
  platform::bringToFront(window);
  testing_kit::deliverEvents();
  EXPECT_FALSE(hasKeyboard()) << "too early: it would stay small";
  EXPECT_EQ(window.windowStates(), Qt::WindowNoState) << "too early: it would get lower";
  window.hide();
  testing_kit::deliverEvents();
  window.show();
  loseKeyboard();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return hasKeyboard() && !frame; }));
  EXPECT_EQ(window.windowStates(), Qt::WindowMaximized);
}

// Another size would open it, and that takes the keyboard from other programs.
TEST_F(MiniWindowFormTest, AMinimisedOneGetsItsSizeWhenItIsOpened) {
  const QSize normal(1024, 768);
  open(normal);
  const std::tuple<const char*, QSize, std::function<void()>> cases[] = {
      {"people have come", platform::miniWindowSize(3), [&] { mini->setTiles(3); }},
      {"it has something to say", normal, [&] { mini->comeIntoSight(); }},
      {"the meeting is over", normal, [&] { mini.reset(); }},
      {"the next one has begun", normal, [&] { mini.emplace(window); }}};
  for (const auto& [name, after, happen] : cases) {
    if (!mini) mini.emplace(window);
    mini->enter(1);
    window.setWindowStates(Qt::WindowMinimized);
    happen();
    EXPECT_EQ(window.windowStates(), Qt::WindowMinimized) << name;
    EXPECT_EQ(window.size(), platform::miniWindowSize(1)) << name;
    window.setWindowStates(Qt::WindowNoState);
    EXPECT_EQ(window.size(), after) << name;
    if (mini) mini->exit();
    EXPECT_EQ(window.size(), normal) << name;
  }
}

TEST_F(MiniWindowFormTest, OneThatBecomesSmallAgainBeforeItIsOpenedComesBackAsItWas) {
  open({1024, 768});
  window.showMaximized();
  for (int i = 0; i < 2; ++i) {
    mini->enter(1);
    window.setWindowStates(Qt::WindowMinimized);
    mini->exit();
  }
  window.setWindowStates(Qt::WindowNoState);
  EXPECT_EQ(window.windowStates(), Qt::WindowMaximized);
  EXPECT_EQ(window.minimumSize(), QSize(280, 400));
  window.showNormal();
  EXPECT_EQ(window.size(), QSize(1024, 768));
}

// Its controls stand at the bottom.
TEST_F(MiniWindowFormTest, StaysWithinTheScreen) {
  open({500, 700});
  const QRect screen = window.screen()->availableGeometry();
  window.setPosition(700, 600);
  for (const int tiles : {1, 3}) {
    mini->enter(tiles);
    EXPECT_TRUE(screen.contains(QRect(window.position(), window.size())));
  }
}

TEST_F(MiniWindowFormTest, GivesTheWindowBackWithinSightWhenItsMonitorIsAnother) {
  for (const bool isMaximised : {false, true}) {
    const platform_test::Monitor right({800, 0, 1920, 1080});
    right.show(window, {1000, 300, 1000, 600});
    mini.emplace(window);
    if (isMaximised) window.showMaximized();
    mini->enter(1);
    right.become({800, 0, 1366, 768});
    mini->exit();
    window.showNormal();
    EXPECT_TRUE(window.screen()->availableGeometry().contains(window.frameGeometry()))
        << isMaximised;
  }
}

TEST_F(MiniWindowFormTest, GivesTheWindowBackWithinSightWhenItsMonitorIsGone) {
  std::optional<platform_test::Monitor> right(std::in_place, QRect(800, 0, 1920, 1080));
  const platform_test::Monitor beyond({2720, 0, 1920, 1080});
  right->show(window, {1000, 300, 1000, 600});
  mini.emplace(window);
  mini->enter(1);
  right.reset();
  mini->exit();
  EXPECT_TRUE(window.screen()->availableGeometry().contains(window.frameGeometry()));
}

TEST_F(MiniWindowFormTest, GivesTheWindowBackAsLargeAsItWasWhenTheScaleIsAnother) {
  const platform_test::Monitor right({800, 0, 1920, 1080});
  const QRect before(1000, 300, 900, 600);
  right.show(window, before);
  mini.emplace(window);
  mini->enter(1);
  right.scaleTo(1.5);
  mini->exit();
  EXPECT_EQ(window.handle()->geometry(), before);
}

TEST_F(MiniWindowFormTest, LeavesAWindowAloneThatWasNeverSmall) {
  open({1000, 700});
  window.resize(1100, 710);
  mini->exit();
  EXPECT_EQ(window.size(), QSize(1100, 710));
}

TEST_F(MiniWindowFormTest, GivesANarrowOneBackWhereItWasAlsoPartlyOutOfSight) {
  open({300, 700});
  window.setFramePosition({700, 200});
  mini.emplace(window);
  const QRect before = window.frameGeometry();
  mini->enter(2);
  mini->exit();
  EXPECT_EQ(window.frameGeometry(), before);
}

TEST_F(MiniWindowFormTest, ASmallScreensWindowKeepsItsSize) {
  open({780, 640});
  mini->enter(2);
  mini.reset();
  EXPECT_EQ(window.size(), QSize(780, 640));
}

TEST_F(MiniWindowFormTest, OneOfTheSmallFormsSizeComesBackWhereItStoodLast) {
  open(platform::miniWindowSize(1));
  mini->enter(1);
  mini->exit();
  window.setPosition(300, 200);
  // Timers come in their order, however busy the machine is: by then this place is remembered.
  bool isSettled = false;
  QTimer::singleShot(500ms, &window, [&] { isSettled = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isSettled; }));
  mini->enter(1);
  window.setPosition(20, 30);
  mini->exit();
  EXPECT_EQ(window.position(), QPoint(300, 200));
}

TEST_F(MiniWindowFormTest, FillsTheScreenAgainAsBefore) {
  const std::pair<Qt::WindowStates, Qt::WindowStates> cases[] = {
      {Qt::WindowMaximized, Qt::WindowMaximized},
      {Qt::WindowFullScreen, Qt::WindowFullScreen},
      {Qt::WindowMaximized | Qt::WindowMinimized, Qt::WindowMaximized},
      {Qt::WindowMinimized, Qt::WindowNoState}};
  open({500, 700});
  for (const auto& [before, after] : cases) {
    window.setWindowStates(before);
    mini->enter(1);
    EXPECT_EQ(window.windowStates(), Qt::WindowNoState) << before;
    mini->exit();
    EXPECT_EQ(window.windowStates(), after) << before;
  }
}

}  // namespace
