// What the board's surface shows, and what pointers on it do.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QRectF>

#include "board_gestures.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class WhiteboardCanvasModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(bool canDraw READ canDraw NOTIFY changed FINAL)
  // The part of the board that is seen, in board units.
  Q_PROPERTY(QRectF view READ view NOTIFY viewChanged FINAL)
  // The others' pointers: name, colour, drawing, and boardX and boardY in board units.
  Q_PROPERTY(QAbstractItemModel* cursors READ cursors CONSTANT FINAL)

 public:
  WhiteboardCanvasModel();

  bool canDraw() const { return isReady() && board_->state().canDraw(); }
  // Dragging moves the board.
  bool isPanning() const;
  QRectF view() const;
  QAbstractItemModel* cursors() { return &cursors_; }

  // Two fingers on a touchpad.
  Q_INVOKABLE void pinch(QPointF at, qreal factor);

  // --- For the surface ---
  bool isReady() const { return board_ != nullptr; }
  BoardGestures* gestures() const { return gestures_.get(); }
  whiteboard::WbViewport viewport() const { return board_->viewport(); }
  whiteboard::Marks marks() const { return board_->state().board->marks(); }
  // What is being drawn by anybody, the lowest first.
  QList<whiteboard::WbOp> liveInk() const;

 Q_SIGNALS:
  void inkChanged();
  void viewChanged();

 protected:
  void start() override;

 private:
  void show(const providers::WhiteboardState& state);

  QString meetingId_;
  std::shared_ptr<providers::WhiteboardController> board_;
  std::unique_ptr<BoardGestures> gestures_;
  KeyedListModel<whiteboard::WbRemoteCursor> cursors_;
};

}  // namespace ui
