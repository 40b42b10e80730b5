#include "ui/widgets/heard_button.h"

#include <QQuickWindow>

#include "ui/widgets/unasked.h"

namespace ui {
namespace {

bool presses(const QEvent& event) {
  const int key = static_cast<const QKeyEvent&>(event).key();
  return key == Qt::Key_Space || key == Qt::Key_Return || key == Qt::Key_Enter;
}

}  // namespace

bool HeardButton::isTooEarly() const {
  return Unasked::holds(*this, Unasked::Hand::mouse) ||
         Unasked::holds(*this, Unasked::Hand::keyboard);
}

void HeardButton::follow(const QHoverEvent& pointer) {
  const bool moved = pointer.position() != pointer.oldPosF();
  const bool stays = pointer.type() == QEvent::HoverMove && pointedAt_;
  if (pointedAt_ == (moved || stays)) return;
  pointedAt_ = !pointedAt_;
  Q_EMIT pointedAtChanged();
}

bool HeardButton::event(QEvent* event) {
  if (event->type() == QEvent::HoverEnter || event->type() == QEvent::HoverMove)
    follow(*static_cast<QHoverEvent*>(event));
  const bool wasRefused = refused_;
  if (refuses(*event)) {
    event->accept();
    return true;
  }
  // To the button the second half of a double click is the first press then.
  if (wasRefused && event->type() == QEvent::MouseButtonDblClick) {
    mousePressEvent(static_cast<QMouseEvent*>(event));
    return true;
  }
  return QQuickAbstractButton::event(event);
}

// The mouse needs no keyboard: where a list makes the pressed row its current one, that takes the
// keyboard from the button for a moment, and the press would be lost.
void HeardButton::focusOutEvent(QFocusEvent* event) {
  if (window() && window()->mouseGrabberItem() == this)
    QQuickControl::focusOutEvent(event);
  else
    QQuickAbstractButton::focusOutEvent(event);
}

bool HeardButton::refuses(const QEvent& event) {
  switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchBegin:
      refused_ = Unasked::holds(*this, Unasked::Hand::mouse);
      if (!refused_) Unasked::pressed(*this);
      return refused_;
    case QEvent::MouseMove:
    case QEvent::MouseButtonRelease:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
      return refused_;
    case QEvent::KeyPress:
      if (!presses(event)) return false;
      if (Unasked::holds(*this, Unasked::Hand::keyboard)) return true;
      Unasked::pressed(*this);
      return false;
    case QEvent::KeyRelease:
      // It went down elsewhere.
      return static_cast<const QKeyEvent&>(event).key() == Qt::Key_Space && !isPressed();
    default:
      return false;
  }
}

}  // namespace ui
