// The board on the screen: draws it and takes the pointers.
#pragma once

#include <QColor>
#include <QPointer>
#include <QQuickItem>

#include "ink_front.h"
#include "whiteboard/painter.h"
#include "whiteboard_canvas_model.h"

namespace ui {

class BoardSurface : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::WhiteboardCanvasModel* board READ board WRITE setBoard REQUIRED)
  Q_PROPERTY(QColor paper READ paper CONSTANT)

 public:
  explicit BoardSurface(QQuickItem* parent = nullptr);

  WhiteboardCanvasModel* board() const { return board_; }
  void setBoard(WhiteboardCanvasModel* board);
  static QColor paper() { return QColor::fromRgb(whiteboard::paperColor); }

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void updatePolish() override;
  void geometryChange(const QRectF& next, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void mouseUngrabEvent() override;
  void touchEvent(QTouchEvent* event) override;
  void touchUngrabEvent() override;
  void hoverMoveEvent(QHoverEvent* event) override;
  void hoverLeaveEvent(QHoverEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;

 private:
  whiteboard::Scene scene() const;
  void refresh();
  void showPointer();
  template <typename Act>
  void withHands(Act act);

  QPointer<WhiteboardCanvasModel> board_;
  InkFront front_;
};

}  // namespace ui
