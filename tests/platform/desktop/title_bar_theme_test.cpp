#include "platform/desktop/title_bar_theme.h"

#include "settings_portal.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

TEST(TitleBarThemeTest, FollowsTheDesktopWhileItRuns) {
  constexpr uint dark = 1, light = 2;
  const platform_test::SettingsPortal desktop({{u"color-scheme"_s, dark}});
  QWindow window;
  const platform::TitleBarTheme theme(window, desktop.program());
  EXPECT_TRUE(testing_kit::waitUntil([&] { return theme.isDark(); }));
  desktop.change(u"org.freedesktop.appearance"_s, u"color-scheme"_s, light);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !theme.isDark(); }));
}

}  // namespace
