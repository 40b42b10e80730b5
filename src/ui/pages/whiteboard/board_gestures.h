// What pointers on the board mean: drawing, shapes, moving the board, zooming.
#pragma once

#include <QMap>
#include <QPointF>

#include "providers/whiteboard/whiteboard_controller.h"

namespace ui {

class BoardGestures {
 public:
  using Controller = std::shared_ptr<providers::WhiteboardController>;
  // `askForText` is told where on the board a text shall begin.
  BoardGestures(Controller controller, std::function<void(QPointF)> askForText)
      : board_(std::move(controller)), askForText_(std::move(askForText)) {}

  // All points are in pixels of a surface of this size.
  void resize(QSizeF size) { size_ = size; }

  void press(int pointer, QPointF at);
  void move(int pointer, QPointF at);
  void release(int pointer);
  void releaseAll();
  void hover(QPointF at);
  void leave();

  // By the wheel, in pixels; down and to the right are positive.
  void scroll(QPointF at, QPointF by, Qt::KeyboardModifiers keys);
  // Two fingers on a touchpad, since the last call.
  void pinch(QPointF at, double factor);

  // The shape that is being drawn.
  std::optional<whiteboard::WbOp> shapePreview() const;

 private:
  struct Shape {
    QPointF from, to;
  };
  // Where several fingers are, and how far apart.
  struct Grip {
    QPointF centre;
    double spread = 0;
  };

  bool draws() const;
  std::optional<whiteboard::WbShapeKind> shapeKind() const;
  QPointF onBoard(QPointF at) const;
  Grip grip() const;
  void moveGrip();
  void pan(QPointF by);

  Controller board_;
  std::function<void(QPointF)> askForText_;
  QSizeF size_{640, 360};
  QMap<int, QPointF> pointers_;
  std::optional<QPointF> hovered_;
  std::optional<Shape> shape_;
  std::optional<Grip> grip_;
  bool hadSeveral_ = false;  // since the first finger came down
};

}  // namespace ui
