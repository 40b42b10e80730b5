#include "ui/widgets/heard_button.h"

#include <algorithm>

#include <QLineF>
#include <QPointer>
#include <QQuickWindow>
#include <QStyleHints>

#include "ui/widgets/layers.h"

namespace ui {
namespace {

// The last press that any button took.
struct Press {
  QPointer<QQuickItem> button;
  QPointF place;                            // on the screen
  const QPointingDevice* device = nullptr;  // whose clock the time is of
  quint64 time = 0;

  // Whether another one there would reach the same button.
  bool isStillThere() const {
    return button && button->window() && button->isVisible() && button->isEnabled() &&
           button->contains(button->mapFromGlobal(place)) &&
           !Layers::isCovered(button, button->window()->mapFromGlobal(place));
  }
};
Press lastPress;

// Many people double-click on everything, some slowly, and some with hands that tremble.
constexpr double slowness = 1.5;  // of the desktop's own time for it
constexpr double trembling = 16;
// Whoever lets in one after the other does it at one place, and now and then once too often.
constexpr double rhythm = 3000;
// What a press has opened may lie below the pointer. Once it can have been read, a press means it.
constexpr double reading = 1200;

bool presses(const QEvent& event) {
  const int key = static_cast<const QKeyEvent&>(event).key();
  return key == Qt::Key_Space || key == Qt::Key_Return || key == Qt::Key_Enter;
}

}  // namespace

void HeardButton::renew(const QQuickItem& place) {
  if (lastPress.button && place.isAncestorOf(lastPress.button)) lastPress.button = nullptr;
}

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
      refused_ = isSecondHalf(static_cast<const QPointerEvent&>(event)) ||
                 Unasked::holds(*this, Unasked::Hand::mouse);
      if (!refused_) Unasked::pressed(*this);
      return refused_;
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
      comeUp(Unasked::Hand::mouse);
      return refused_;
    case QEvent::MouseMove:
    case QEvent::TouchUpdate:
      return refused_;
    case QEvent::KeyPress:
      if (!presses(event)) return false;
      if (Unasked::holds(*this, Unasked::Hand::keyboard) || !isExpected()) return true;
      Unasked::pressed(*this);
      return false;
    case QEvent::KeyRelease:
      if (static_cast<const QKeyEvent&>(event).key() != Qt::Key_Space) return false;
      comeUp(Unasked::Hand::keyboard);
      // Or it went down elsewhere.
      return !isPressed();
    default:
      return false;
  }
}

// What a click leaves without the keyboard has it from Tab, with its ring. Where it has come back
// unseen, the first key shows it and does nothing. A dialog or a menu puts it on a button itself.
bool HeardButton::isExpected() {
  if (hasVisualFocus() || focusPolicy() != Qt::TabFocus || isInDialog(this)) return true;
  setFocusReason(Qt::TabFocusReason);
  return false;
}

// Whether the first half of this double click has taken away, or covered, what both were meant for.
// Or it has opened a menu beside that, and the hand slips into it.
bool HeardButton::isSecondHalf(const QPointerEvent& event) {
  const Press press{this, event.points().first().globalPosition(), event.pointingDevice(),
                    event.timestamp()};
  const quint64 pause = press.time - lastPress.time;  // none between events without a time
  const double least = !grave_ ? 0 : isInDialog(this) ? reading : rhythm;
  const double longest =
      std::max(least, slowness * QGuiApplication::styleHints()->mouseDoubleClickInterval());
  const bool isSoon = press.device == lastPress.device && pause > 0 && pause < longest;
  const bool isNear = QLineF(lastPress.place, press.place).length() <= trembling;
  const bool isInMenu = isInDialog(this) && !isInDialog(lastPress.button);
  if (isSoon && isNear && lastPress.button != this && (isInMenu || !lastPress.isStillThere()))
    return true;
  lastPress = press;
  return false;
}

// Hands take a tenth of a second to press. What has come to mean something else meanwhile comes up
// without a click.
void HeardButton::comeUp(Unasked::Hand hand) {
  if (Unasked::holds(*this, hand)) setPressed(false);
}

}  // namespace ui
