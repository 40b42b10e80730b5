#include "testing/testing.h"
#include "ui/theme/app_colors.h"

TEST(Theme, GivesANameItsColour) {
  EXPECT_EQ(ui::AppColors::stableHash(u"abc"), 0x1A47E90Bu);
  EXPECT_EQ(ui::AppColors::cameraOffColor("abc").rgba(), 0xFF283A35);
  EXPECT_EQ(ui::AppColors::stableHash(u""), 0x811C9DC5u);
  EXPECT_NE(ui::AppColors::cameraOffColor("Abc"), ui::AppColors::cameraOffColor("abc"));
}

TEST(Theme, IsWideFrom900By600) {
  const struct {
    qreal width, height;
    bool wide;
  } cases[] = {{900, 600, true}, {899, 2000, false}, {1000, 599, false}};
  for (const auto& [width, height, wide] : cases) EXPECT_EQ(ui::isWideLayout(width, height), wide);
}
