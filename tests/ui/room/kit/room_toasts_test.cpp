#include "ui/room/kit/room_toasts.h"

#include <QWindow>

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using ui::RoomToast;

namespace {

class RoomToastsTest : public testing::Test {
 protected:
  ~RoomToastsTest() override { toasts.hide(); }

  void knock(const QString& name, std::function<bool()> holds = {}) {
    toasts.show({.message = name,
                 .primary = {{u"Admit"_s, [this, name] { admitted += name; }}},
                 .holds = std::move(holds)},
                60'000);
  }

  ui::RoomToasts& toasts = ui::RoomToasts::instance();
  QStringList admitted;
};

TEST_F(RoomToastsTest, DecisionsWaitForOneAnother) {
  knock(u"Ann"_s);
  knock(u"Ben"_s);
  toasts.show({.message = u"Recording is on"_s}, 20);
  EXPECT_EQ(toasts.message(), u"Recording is on"_s);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == u"Ann"_s; }));
  toasts.choosePrimary();
  EXPECT_EQ(toasts.message(), u"Ben"_s);
  toasts.choosePrimary();
  EXPECT_FALSE(toasts.isVisible());
  EXPECT_EQ(admitted, QStringList({u"Ann"_s, u"Ben"_s}));
}

TEST_F(RoomToastsTest, EndWithTheirReason) {
  QStringList waiting{u"Ann"_s, u"Ben"_s, u"Cid"_s};
  for (const auto& name : QStringList(waiting))
    knock(name, [&waiting, name] { return waiting.contains(name); });
  waiting.removeOne(u"Ben"_s);
  toasts.review();
  EXPECT_EQ(toasts.message(), u"Ann"_s);
  waiting.removeOne(u"Ann"_s);
  toasts.review();
  EXPECT_EQ(toasts.message(), u"Cid"_s);
  waiting.clear();
  toasts.review();
  EXPECT_FALSE(toasts.isVisible());
}

TEST_F(RoomToastsTest, WhoeverOpensAMinimisedWindowFindsWhatIsStillToDecide) {
  QWindow window;
  window.show();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return window.isExposed(); }));
  window.setWindowStates(Qt::WindowMinimized);
  bool isMuted = true;
  const auto ask = [&](const QString& text) {
    toasts.show({.message = text,
                 .primary = {{u"Unmute"_s, {}}},
                 .subject = u"microphone"_s,
                 .holds = [&] { return isMuted; }},
                20);
  };
  ask(u"Ann asks you to unmute"_s);
  ask(u"Ben asks you to unmute"_s);
  knock(u"Cid"_s);
  // Timers come in their order, however busy the machine is.
  bool isLater = false;
  QTimer::singleShot(100, &window, [&] { isLater = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isLater; }));
  EXPECT_EQ(toasts.message(), u"Ben asks you to unmute"_s);

  isMuted = false;
  window.setWindowStates(Qt::WindowNoState);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == u"Cid"_s; }));
}

}  // namespace
