#include "ui/widgets/placement.h"
#include "testing/testing.h"

using ui::Placement;

TEST(Placement, PutsAMenuBesideItsAnchor) {
  const struct {
    const char* what;
    QRectF anchor;
    QSizeF window, panel;
    bool rightToLeft;
    QPointF place;
  } cases[] = {
      {"opens below", {100, 100, 40, 40}, {1000, 700}, {200, 200}, false, {100, 144}},
      {"opens above", {100, 600, 40, 40}, {1000, 700}, {200, 200}, false, {100, 396}},
      {"fills the room above", {100, 600, 40, 40}, {1000, 700}, {200, 588}, false, {100, 8}},
      {"fits nowhere", {100, 60, 40, 30}, {1000, 150}, {200, 120}, false, {100, 22}},
      {"right edges meet", {900, 100, 40, 40}, {1000, 700}, {280, 100}, false, {660, 144}},
      {"middle, left to right", {480, 100, 40, 40}, {1000, 700}, {200, 100}, false, {480, 144}},
      {"middle, right to left", {480, 100, 40, 40}, {1000, 700}, {200, 100}, true, {320, 144}},
      {"wider than the window", {0, 0, 40, 40}, {300, 700}, {400, 100}, false, {8, 44}}};
  for (const auto& c : cases) {
    EXPECT_EQ(Placement::menuPosition(c.anchor, c.window, c.panel, 4, c.rightToLeft), c.place)
        << c.what;
  }
  EXPECT_EQ(Placement::menuLimit({100, 600, 40, 40}, {1000, 700}, 4).height(), 588);
  EXPECT_EQ(Placement::menuLimit({100, 60, 40, 30}, {1000, 150}, 4).height(), 134);
}

TEST(Placement, PutsADialogAboveAControlNearTheBottom) {
  const QRectF anchor(400, 600, 100, 40);
  EXPECT_EQ(Placement::dialogLimit(anchor, {1200, 800}), 580);
  EXPECT_EQ(Placement::dialogPosition(anchor, {1200, 800}, {620, 500}), QPointF(400, 92));
  EXPECT_EQ(Placement::dialogPosition({}, {400, 800}, {300, 500}), QPointF(50, 150));
}
