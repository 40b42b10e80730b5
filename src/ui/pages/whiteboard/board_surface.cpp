#include "board_surface.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGTransformNode>

namespace ui {
namespace {

constexpr int mouse = -1;
constexpr double pixelsPerNotch = 100;

QPointF scrolled(const QWheelEvent& event) {
  if (!event.pixelDelta().isNull()) return -QPointF(event.pixelDelta());
  return -QPointF(event.angleDelta()) / QWheelEvent::DefaultDeltasPerStep * pixelsPerNotch;
}

// From the surface of one scene to where the same marks are in another.
QMatrix4x4 movement(const whiteboard::Scene& from, const whiteboard::Scene& to) {
  QMatrix4x4 matrix;
  const QPointF origin = to.view.toScreen(from.view.offset, to.size);
  matrix.translate(static_cast<float>(origin.x()), static_cast<float>(origin.y()));
  const double zoom = to.view.scale / from.view.scale;
  matrix.scale(static_cast<float>(zoom * to.size.width() / from.size.width()),
               static_cast<float>(zoom * to.size.height() / from.size.height()));
  return matrix;
}

}  // namespace

BoardSurface::BoardSurface(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  setClip(true);
  setAcceptedMouseButtons(Qt::AllButtons);
  setAcceptTouchEvents(true);
  setAcceptHoverEvents(true);
  connect(&front_, &InkFront::changed, this, &QQuickItem::update);
}

void BoardSurface::setBoard(WhiteboardCanvasModel* board) {
  if (board_ == board) return;
  board_ = board;
  connect(board, &WhiteboardCanvasModel::inkChanged, this, &BoardSurface::refresh);
  connect(board, &WhiteboardCanvasModel::changed, this, &BoardSurface::showPointer);
  refresh();
}

void BoardSurface::showPointer() {
  setCursor(board_->isPanning() ? Qt::OpenHandCursor
            : board_->canDraw() ? Qt::CrossCursor
                                : Qt::ArrowCursor);
}

// Many changes between two pictures cost one update.
void BoardSurface::refresh() { polish(); }

whiteboard::Scene BoardSurface::scene() const {
  const qreal ratio = window() ? window()->effectiveDevicePixelRatio() : 1;
  return {size(), ratio, board_->viewport()};
}

void BoardSurface::updatePolish() {
  if (!board_ || !board_->isReady() || size().isEmpty()) return;
  board_->gestures()->resize(size());
  front_.setBoard(board_->marks(), scene());
  front_.setLive(board_->liveInk());
  update();
}

QSGNode* BoardSurface::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  const auto& tiles = front_.tiles();
  if (tiles.isEmpty() || !board_) {
    delete node;
    return nullptr;
  }
  auto* root = static_cast<QSGTransformNode*>(node);
  if (!root || root->childCount() != tiles.size()) {
    delete root;
    root = new QSGTransformNode;
    for (qsizetype i = 0; i < tiles.size(); ++i) {
      auto* const tile = window()->createImageNode();
      tile->setOwnsTexture(true);
      root->appendChildNode(tile);
    }
    front_.forgetTaken();
  }
  const auto& shown = front_.scene();
  const bool isExact = shown == scene();
  auto* child = root->firstChild();
  for (qsizetype i = 0; i < tiles.size(); ++i, child = child->nextSibling()) {
    auto* const tile = static_cast<QSGImageNode*>(child);
    if (tiles[i].isOld) {
      tile->setTexture(
          window()->createTextureFromImage(front_.take(i), QQuickWindow::TextureIsOpaque));
      const QRectF pixels = tiles[i].pixels;
      tile->setRect(QRectF(pixels.topLeft() / shown.pixelRatio, pixels.size() / shown.pixelRatio));
    }
    tile->setFiltering(isExact ? QSGTexture::Nearest : QSGTexture::Linear);
  }
  root->setMatrix(isExact ? QMatrix4x4() : movement(shown, scene()));
  return root;
}

void BoardSurface::geometryChange(const QRectF& next, const QRectF& before) {
  QQuickItem::geometryChange(next, before);
  refresh();
}

void BoardSurface::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemDevicePixelRatioHasChanged) refresh();
  // The stage may turn to something else while a hand draws: nobody tells of the pointer then.
  if (change == ItemSceneChange && !data.window) touchUngrabEvent();
}

// What a hand does may change what is drawn, also where the board does not hear of it.
template <typename Act>
void BoardSurface::withHands(Act act) {
  if (!board_ || !board_->isReady()) return;
  act(*board_->gestures());
  refresh();
}

void BoardSurface::mousePressEvent(QMouseEvent* event) {
  // Other buttons begin nothing, whether the left one is down or not.
  if (event->buttons() != Qt::LeftButton) return;
  // Whoever wrote in the chat before means his drawing now, with Undo and with a held space.
  forceActiveFocus(Qt::MouseFocusReason);
  withHands([&](auto& hands) { hands.press(mouse, event->position()); });
}
void BoardSurface::mouseMoveEvent(QMouseEvent* event) {
  withHands([&](auto& hands) { hands.move(mouse, event->position()); });
}
void BoardSurface::mouseReleaseEvent(QMouseEvent* event) {
  if (event->buttons() == Qt::NoButton) mouseUngrabEvent();
}
void BoardSurface::mouseUngrabEvent() {
  withHands([](auto& hands) { hands.release(mouse); });
}

void BoardSurface::touchEvent(QTouchEvent* event) {
  if (event->type() == QEvent::TouchCancel) return touchUngrabEvent();
  withHands([&](auto& hands) {
    for (const auto& point : event->points()) {
      if (point.state() == QEventPoint::Pressed) hands.press(point.id(), point.position());
      if (point.state() == QEventPoint::Updated) hands.move(point.id(), point.position());
      if (point.state() == QEventPoint::Released) hands.release(point.id());
    }
  });
}
void BoardSurface::touchUngrabEvent() {
  withHands([](auto& hands) { hands.releaseAll(); });
}

void BoardSurface::hoverMoveEvent(QHoverEvent* event) {
  withHands([&](auto& hands) { hands.hover(event->position()); });
}
void BoardSurface::hoverLeaveEvent(QHoverEvent*) {
  withHands([](auto& hands) { hands.leave(); });
}

void BoardSurface::wheelEvent(QWheelEvent* event) {
  withHands(
      [&](auto& hands) { hands.scroll(event->position(), scrolled(*event), event->modifiers()); });
}

}  // namespace ui
