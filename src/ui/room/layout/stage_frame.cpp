#include "ui/room/layout/stage_frame.h"

#include <algorithm>

namespace room_layout {
namespace {

constexpr qreal inset = 12;

// Cuts a part off one side of what is left, with the gap beside it.
QRectF takeTop(QRectF& rest, qreal height) {
  const QRectF part(rest.topLeft(), QSizeF(rest.width(), height));
  if (height > 0) rest.setTop(part.bottom() + gap);
  return part;
}
QRectF takeBottom(QRectF& rest, qreal height) {
  const QRectF part(rest.left(), rest.bottom() - height, rest.width(), height);
  if (height > 0) rest.setBottom(part.top() - gap);
  return part;
}
QRectF takeLeft(QRectF& rest, qreal width) {
  const QRectF part(rest.topLeft(), QSizeF(width, rest.height()));
  if (width > 0) rest.setLeft(part.right() + gap);
  return part;
}
QRectF takeRight(QRectF& rest, qreal width) {
  const QRectF part(rest.right() - width, rest.top(), width, rest.height());
  if (width > 0) rest.setRight(part.left() - gap);
  return part;
}

qreal stripWidth(const StageShape& stage, bool large) {
  if (!stage.wide) return 120;
  return large ? std::clamp(0.38 * stage.size.width(), 240.0, 520.0) : 211;
}

StageFrame frameColumn(QRectF rest, const StageParts& parts) {
  StageFrame frame;
  frame.banner = takeTop(rest, parts.banner);
  if (parts.people > 0)
    frame.strip = ThumbnailStrip(takeBottom(rest, 90), Qt::Horizontal, parts.people);
  frame.tools = takeBottom(rest, parts.tools);
  frame.main = rest;
  return frame;
}

}  // namespace

StageFrame frameStage(const StageShape& stage, const StageParts& parts) {
  QRectF rest = QRectF({}, stage.size).adjusted(inset, inset, -inset, -inset);
  if (stage.isColumn()) return frameColumn(rest, parts);

  StageFrame frame;
  frame.banner = takeTop(rest, parts.banner);
  frame.tools = takeLeft(rest, parts.tools);
  if (parts.people > 0 && !parts.collapsed)
    frame.strip = ThumbnailStrip(takeRight(rest, stripWidth(stage, parts.largeStrip)), Qt::Vertical,
                                 parts.people);
  if (parts.people > 0 && parts.canCollapse && stage.wide) {
    constexpr qreal width = 20, distance = 2;
    frame.toggle = QRectF(rest.right() - width, rest.top(), width, rest.height());
    rest.setRight(frame.toggle.left() - distance);
  }
  frame.main = rest;
  return frame;
}

}  // namespace room_layout
