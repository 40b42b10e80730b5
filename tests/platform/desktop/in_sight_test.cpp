#include "platform/desktop/in_sight.h"

#include "platform/desktop/monitor.h"
#include "testing/testing.h"

namespace {

using platform_test::Monitor;

struct Kept {
  QWindow window;
  platform::InSight inSight{window};

  bool comesInWhole() const {
    return testing_kit::waitUntil(
        [this] { return window.screen()->availableGeometry().contains(window.frameGeometry()); });
  }
};

class InSightTest : public testing::Test {
 protected:
  std::optional<Monitor> right{std::in_place, QRect(800, 0, 1920, 1080)};
};

TEST_F(InSightTest, AWindowComesInWholeWhenItsMonitorIsPulled) {
  Kept kept;
  right->show(kept.window, {1000, 200, 700, 600});
  right.reset();
  EXPECT_TRUE(kept.comesInWhole());
  EXPECT_EQ(kept.window.size(), QSize(700, 600));
}

TEST_F(InSightTest, BecomesSmallerWhereThereIsLessRoom) {
  Kept kept;
  right->show(kept.window, {1000, 200, 1280, 720});
  right.reset();
  EXPECT_TRUE(kept.comesInWhole());
}

// A closed laptop's own screen takes the place of the one that is pulled.
TEST_F(InSightTest, ComesInWhenItsMonitorBecomesAnother) {
  Kept kept;
  const Monitor below({0, 800, 1920, 1080});
  below.show(kept.window, {1000, 1000, 700, 600});
  below.become({0, 800, 1366, 768});
  EXPECT_TRUE(kept.comesInWhole());
}

TEST_F(InSightTest, AMaximisedOneComesInWhenItIsNoLonger) {
  Kept maximised;
  Kept other;
  right->show(maximised.window, {1000, 200, 700, 600});
  right->show(other.window, {1000, 200, 700, 600});
  maximised.window.showMaximized();
  right.reset();
  ASSERT_TRUE(other.comesInWhole());
  maximised.window.showNormal();
  EXPECT_TRUE(maximised.comesInWhole());
}

TEST_F(InSightTest, HasItsContentWithinItAlsoWhenTheScaleChanges) {
  Kept kept;
  Kept fixed;
  right->show(kept.window, {1000, 200, 900, 600});
  right->show(fixed.window, {1000, 200, 300, 400});
  fixed.window.setMinimumSize({300, 400});
  fixed.window.setMaximumSize({300, 400});
  right->scaleTo(1.5);
  EXPECT_EQ(kept.window.size(), QSize(600, 400));
  EXPECT_EQ(fixed.window.size(), QSize(300, 400));
  EXPECT_EQ(fixed.window.handle()->geometry().size(), QSize(450, 600));

  // Another size would open it.
  fixed.window.setWindowStates(Qt::WindowMinimized);
  right->scaleTo(2);
  EXPECT_EQ(fixed.window.handle()->geometry().size(), QSize(450, 600));
  fixed.window.setWindowStates(Qt::WindowNoState);
  EXPECT_EQ(fixed.window.handle()->geometry().size(), QSize(600, 800));
}

TEST_F(InSightTest, OneThatStandsAcrossTheOthersStays) {
  std::optional<Monitor> below(std::in_place, QRect(0, 800, 800, 600));
  Kept across;
  Kept other;
  right->show(across.window, {500, 100, 700, 600});
  below->show(other.window, {100, 900, 700, 400});
  below.reset();
  ASSERT_TRUE(other.comesInWhole());
  EXPECT_EQ(across.window.geometry(), QRect(500, 100, 700, 600));
}

}  // namespace
