#include "board_gestures.h"

#include <cmath>

namespace ui {
namespace {

using providers::WbTool;
using whiteboard::WbShapeKind;

constexpr double leastShape = 0.01;
constexpr double pixelsPerE = 500;  // scrolled so far, the scale changes by this factor

double length(QPointF point) { return std::hypot(point.x(), point.y()); }

}  // namespace

bool BoardGestures::draws() const {
  const auto& state = board_->state();
  return state.canDraw() && state.tool.tool != WbTool::hand;
}

std::optional<WbShapeKind> BoardGestures::shapeKind() const {
  switch (board_->state().tool.tool) {
    case WbTool::rect:
      return WbShapeKind::rect;
    case WbTool::ellipse:
      return WbShapeKind::ellipse;
    case WbTool::line:
      return WbShapeKind::line;
    case WbTool::arrow:
      return WbShapeKind::arrow;
    default:
      return std::nullopt;
  }
}

QPointF BoardGestures::onBoard(QPointF at) const { return board_->viewport().toBoard(at, size_); }

void BoardGestures::press(int pointer, QPointF at) {
  pointers_[pointer] = at;
  if (pointers_.size() > 1) {
    hadSeveral_ = true;
    board_->cancelStroke();
    shape_.reset();
    grip_ = grip();
    return;
  }
  if (!draws()) return;
  const QPointF point = onBoard(at);
  if (board_->state().tool.tool == WbTool::text) return askForText_(point);
  if (shapeKind()) {
    shape_ = {point, point};
    return;
  }
  board_->beginStroke(point);
  board_->sendCursor(point);
}

void BoardGestures::move(int pointer, QPointF at) {
  const auto before = pointers_.find(pointer);
  if (before == pointers_.end()) return;
  const QPointF by = at - std::exchange(*before, at);
  if (pointers_.size() > 1) return moveGrip();
  if (hadSeveral_ && draws()) return;
  if (!draws()) return pan(by);
  const QPointF point = onBoard(at);
  if (shape_)
    shape_->to = point;
  else
    board_->extendStroke(point);
  board_->sendCursor(point);
}

void BoardGestures::release(int pointer) {
  if (!pointers_.remove(pointer)) return;
  if (pointers_.size() < 2) grip_.reset();
  if (!pointers_.isEmpty()) return;
  const auto shape = std::exchange(shape_, std::nullopt);
  if (std::exchange(hadSeveral_, false)) return;
  if (!shape) return board_->endStroke();
  const auto kind = shapeKind();
  if (kind && length(shape->to - shape->from) * board_->viewport().scale > leastShape)
    board_->addShape(*kind, shape->from, shape->to);
}

void BoardGestures::releaseAll() {
  for (const int pointer : pointers_.keys()) release(pointer);
}

// A pointer that rests is told again with every picture; the others see only those that move.
void BoardGestures::hover(QPointF at) {
  if (pointers_.isEmpty() && std::exchange(hovered_, at) != at) board_->sendCursor(onBoard(at));
}

void BoardGestures::leave() {
  hovered_.reset();
  board_->sendCursor(std::nullopt);
}

void BoardGestures::scroll(QPointF at, QPointF by, Qt::KeyboardModifiers keys) {
  if (keys & (Qt::ControlModifier | Qt::MetaModifier))
    return pinch(at, std::exp(-by.y() / pixelsPerE));
  pan(keys & Qt::ShiftModifier ? QPointF(-by.y(), 0) : -by);
}

void BoardGestures::pinch(QPointF at, double factor) {
  const auto view = board_->viewport();
  board_->setViewport(view.zoomedAt(at, size_, view.scale * factor));
}

void BoardGestures::pan(QPointF by) { board_->setViewport(board_->viewport().pannedBy(by, size_)); }

BoardGestures::Grip BoardGestures::grip() const {
  const auto count = static_cast<double>(pointers_.size());
  Grip grip;
  for (const QPointF& at : pointers_) grip.centre += at / count;
  for (const QPointF& at : pointers_) grip.spread += length(at - grip.centre) / count;
  return grip;
}

void BoardGestures::moveGrip() {
  const auto before = std::exchange(grip_, grip());
  if (!before || before->spread <= 0) return;
  pan(grip_->centre - before->centre);
  if (grip_->spread > 0) pinch(grip_->centre, grip_->spread / before->spread);
}

std::optional<whiteboard::WbOp> BoardGestures::shapePreview() const {
  const auto kind = shapeKind();
  if (!shape_ || !kind) return std::nullopt;
  const auto tool = board_->state().tool;
  return whiteboard::WbOp{
      .id = QStringLiteral("_preview"),
      .what = whiteboard::WbShape{tool.color, tool.width, *kind, shape_->from, shape_->to}};
}

}  // namespace ui
