#include "platform/desktop/motion_setting.h"

#include "settings_portal.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

struct Desktop {
  QString area, key;
  QVariant still, moving;
};

TEST(MotionSettingTest, OneDesktopsWishCountsWhateverTheOtherSays) {
  const Desktop gnome{u"org.gnome.desktop.interface"_s, u"enable-animations"_s, false, true};
  const Desktop kde{u"org.kde.kdeglobals.KDE"_s, u"AnimationDurationFactor"_s, u"0"_s, u"0.5"_s};
  for (const auto& [own, other] : {std::pair(gnome, kde), std::pair(kde, gnome)}) {
    SCOPED_TRACE(own.key.toStdString());
    const platform_test::SettingsPortal desktop({{own.key, own.still}, {other.key, other.moving}});
    int answers = 0;
    bool unwanted = false;
    const platform::MotionSetting setting(
        [&](bool now) {
          unwanted = now;
          ++answers;
        },
        desktop.program());
    EXPECT_TRUE(testing_kit::waitUntil([&] { return answers == 2; }));
    EXPECT_TRUE(unwanted);
    desktop.change(own.area, own.key, own.moving);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return !unwanted; }));
  }
}

}  // namespace
