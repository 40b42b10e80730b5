// Where the pointer takes hold of a window without a frame.
#pragma once

#include <QQuickItem>

namespace ui {

// It moves the window itself: some window managers miss the end of a movement they were asked for.
class WindowGrip : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  WindowGrip() { setAcceptedMouseButtons(Qt::LeftButton); }

 protected:
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;

 private:
  QPoint hold_;  // of the pointer, from the window's corner
};

}  // namespace ui
