#include "text_input_habits.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QMouseEvent>
#include <QQuickItem>
#include <QQuickWindow>
#include <QStyleHints>

namespace ui {
namespace {

// The whole control that a text belongs to. It is what loses the keyboard: the text inside keeps
// its place there and has the keyboard again when the control gets it back.
QQuickItem* controlOf(QQuickItem* text) {
  for (auto* item = text->parentItem(); item; item = item->parentItem()) {
    if (!item->isFocusScope()) continue;
    return item->property("input").value<QObject*>() == text ? item : text;
  }
  return text;
}

}  // namespace

TextInputHabits::TextInputHabits(std::chrono::milliseconds patience)
    : flashTime_(QGuiApplication::styleHints()->cursorFlashTime()) {
  untilRest_.setSingleShot(true);
  untilRest_.setInterval(patience);
  connect(&untilRest_, &QTimer::timeout, this,
          [] { QGuiApplication::styleHints()->setCursorFlashTime(0); });
  connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, [this] {
    if (!written_.isEmpty()) repeated_ = written_;
  });
  qGuiApp->installEventFilter(this);
  blink();
}

TextInputHabits::~TextInputHabits() {
  QGuiApplication::styleHints()->setCursorFlashTime(flashTime_);
}

void TextInputHabits::blink() {
  if (!untilRest_.isActive()) QGuiApplication::styleHints()->setCursorFlashTime(flashTime_);
  untilRest_.start();
}

bool TextInputHabits::eventFilter(QObject* watched, QEvent* event) {
  auto* const window = qobject_cast<QQuickWindow*>(watched);
  // What an input method tells a window comes to the field in it, too.
  if (!window)
    return event->type() == QEvent::InputMethod &&
           isWrittenAgain(*static_cast<QInputMethodEvent*>(event));
  switch (event->type()) {
    case QEvent::TouchBegin:
      completeWord();
      break;
    case QEvent::MouseButtonPress:
      completeWord();
      pressedAt_ = static_cast<QMouseEvent*>(event)->position();
      pressedFrom_ = window->activeFocusItem();
      blink();
      break;
    case QEvent::KeyPress:
    case QEvent::FocusIn:
      blink();
      break;
    case QEvent::MouseButtonRelease: {
      // Dragging, for one to select text, may end anywhere.
      const QPointF place = static_cast<QMouseEvent*>(event)->position();
      const auto way = (place - pressedAt_).manhattanLength();
      if (way < QGuiApplication::styleHints()->startDragDistance()) leaveTextBeside(*window, place);
      break;
    }
    default:
      break;
  }
  return false;
}

void TextInputHabits::leaveTextBeside(const QQuickWindow& window, QPointF place) const {
  QQuickItem* const text = window.activeFocusItem();
  // The press itself may have opened a field.
  if (!text || text != pressedFrom_ ||
      !(text->inherits("QQuickTextInput") || text->inherits("QQuickTextEdit")))
    return;
  // A button that no press gives the keyboard leaves it where it is, also if it refuses the press.
  const auto* const pressed = window.mouseGrabberItem();
  if (pressed && pressed->inherits("QQuickAbstractButton") &&
      !(pressed->property("focusPolicy").toInt() & Qt::ClickFocus))
    return;
  if (!text->contains(text->mapFromScene(place))) controlOf(text)->setFocus(false);
}

// Before the press reaches anything, so that what is pressed finds the whole text.
void TextInputHabits::completeWord() {
  if (composed_.isEmpty()) return;
  QGuiApplication::inputMethod()->commit();
  repeated_ = written_;
}

// A word that is interrupted is written by Qt. Some input methods then write it, too, wherever the
// keyboard is by now.
bool TextInputHabits::isWrittenAgain(const QInputMethodEvent& letters) {
  const QString& now = letters.commitString();
  const bool again = !now.isEmpty() && now == repeated_;
  written_ = now == composed_ ? now : QString();
  composed_ = letters.preeditString();
  if (!now.isEmpty() || !composed_.isEmpty()) repeated_.clear();
  return again;
}

}  // namespace ui
