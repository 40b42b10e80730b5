/*
 * Works out how large a menu or dialog may be and where its top left corner goes, from the
 * rectangles alone; nothing is kept between calls. A limit and its position measure the room above
 * and below the anchor in the same way, so a panel is first sized by the one and then placed by
 * the other.
 */
#include "ui/widgets/placement.h"

#include <algorithm>

namespace ui {
namespace {

constexpr qreal menuMargin = 8;
constexpr qreal leastMenuHeight = 96;
constexpr qreal dialogMargin = 12;
constexpr qreal dialogGap = 8;

// Like std::clamp, but a low limit above the high one wins.
qreal between(qreal low, qreal value, qreal high) { return std::max(low, std::min(value, high)); }

struct Room {
  qreal above;
  qreal below;
};

Room menuRoom(const QRectF& anchor, const QSizeF& window, qreal gap) {
  return {anchor.top() - gap - menuMargin, window.height() - menuMargin - anchor.bottom() - gap};
}

Room dialogRoom(const QRectF& anchor, const QSizeF& window) {
  return {anchor.top() - dialogGap - dialogMargin,
          window.height() - anchor.bottom() - dialogGap - dialogMargin};
}

// Leaves the panel's height out, so that limit and position choose the same side. With 400 below
// and 700 above it opens below; with 300 and 500, above.
bool dialogOpensBelow(const Room& room) { return room.below >= 360 || room.below >= room.above; }

}  // namespace

QSizeF Placement::menuLimit(const QRectF& anchor, const QSizeF& window, qreal gap) {
  const Room room = menuRoom(anchor, window, gap);
  qreal height = std::max(room.above, room.below);
  // Neither side is of use, so the menu may cover its anchor. In a window 180 high, an anchor from
  // 80 to 100 with a gap of 4 leaves 68 on both sides; the limit becomes 164 and menuPosition
  // moves the panel up to 8.
  if (height < leastMenuHeight) height = window.height() - 2 * menuMargin;
  return {std::max(0.0, window.width() - 2 * menuMargin), std::max(0.0, height)};
}

QPointF Placement::menuPosition(const QRectF& anchor, const QSizeF& window, const QSizeF& panel,
                                qreal gap, bool rightToLeft, bool preferAbove) {
  const Room room = menuRoom(anchor, window, gap);
  const bool fitsAbove = panel.height() <= room.above, fitsBelow = panel.height() <= room.below;
  const bool below = fitsBelow && fitsAbove   ? !preferAbove
                     : fitsBelow || fitsAbove ? fitsBelow
                                              : room.below >= room.above;
  const qreal y = below ? anchor.bottom() + gap : anchor.top() - gap - panel.height();

  const qreal left = anchor.left(), right = window.width() - anchor.right();
  // The panel grows towards the wider side: an anchor from 600 to 700 in a window of 1000 has 600
  // on its left and 300 on its right, so the right edges meet.
  const bool alignRight = left > right || (left == right && rightToLeft);
  const qreal x = alignRight ? anchor.right() - panel.width() : anchor.left();

  return {between(menuMargin, x, window.width() - menuMargin - panel.width()),
          between(menuMargin, y, window.height() - menuMargin - panel.height())};
}

qreal Placement::dialogLimit(const QRectF& anchor, const QSizeF& window) {
  if (anchor.isEmpty()) return std::max(280.0, window.height() - 48);
  const Room room = dialogRoom(anchor, window);
  return std::clamp(dialogOpensBelow(room) ? room.below : room.above, 240.0, 620.0);
}

QPointF Placement::dialogPosition(const QRectF& anchor, const QSizeF& window, const QSizeF& panel) {
  if (anchor.isEmpty()) {
    return {(window.width() - panel.width()) / 2, (window.height() - panel.height()) / 2};
  }
  const bool below = dialogOpensBelow(dialogRoom(anchor, window));
  return {between(dialogMargin, anchor.left(), window.width() - dialogMargin - panel.width()),
          below ? anchor.bottom() + dialogGap : anchor.top() - dialogGap - panel.height()};
}

}  // namespace ui
