#include "picture_fade.h"

#include "testing/testing.h"

namespace {

TEST(PictureFade, FadesToTheEndAlsoWhereNoPictureMoves) {
  ui::PictureFade fade;
  fade.setProperty("duration", 150);
  int steps = 0;
  QObject::connect(&fade, &ui::PictureFade::valueChanged, &fade, [&] { ++steps; });
  for (const bool shown : {true, false}) {
    steps = 0;
    fade.setShown(shown);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return fade.value() == (shown ? 1 : 0); }));
    EXPECT_LE(steps, 5);
  }
}

}  // namespace
