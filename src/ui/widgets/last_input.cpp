#include "ui/widgets/last_input.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QQuickWindow>

namespace ui {
namespace {

// The keys that do something: held, they close one thing and not all that lies below, and do not
// answer what has just opened.
bool acts(const QKeyEvent& key) {
  switch (key.key()) {
    case Qt::Key_Escape:
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
      return true;
    default:
      return false;
  }
}

// Where they write, they go on writing.
bool writes(const QKeyEvent& key, const QObject& focused) {
  if (key.key() == Qt::Key_Escape) return false;
  const bool isLines = focused.inherits("QQuickTextEdit");
  if (key.key() == Qt::Key_Space) return isLines || focused.inherits("QQuickTextInput");
  const bool isPlain = (key.modifiers() & ~Qt::KeypadModifier) == Qt::NoModifier;
  return isLines && !(isPlain && focused.property("sends").toBool());
}

// Its letter changes with Shift. Keys of a program, such as a test, have no place.
quint32 placeOf(const QKeyEvent& key) {
  return key.nativeScanCode() != 0 ? key.nativeScanCode() : quint32(key.key());
}

}  // namespace

// It ends with the program's event loop, which the filter belongs to.
LastInput::LastInput() : QObject(qGuiApp) { qGuiApp->installEventFilter(this); }

LastInput& LastInput::instance() {
  static QPointer<LastInput> input;
  if (!input) input = new LastInput;
  return *input;
}

LastInput* LastInput::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

// The ones of ASCII are symbols like others, and a caron is a letter that modifies another.
bool LastInput::isAccent(const QString& composed) const {
  return composed.size() == 1 &&
         (composed[0].isSymbol() || composed[0].category() == QChar::Letter_Modifier);
}

// Whether the key is down already, and has nothing to write. Some desktops send a held key as one
// that comes up and down again, and mark that; others send it like the first press.
bool LastInput::isHeld(const QKeyEvent& key, const QObject* focused) {
  const auto place = placeOf(key);
  if (key.type() == QEvent::KeyRelease) {
    if (!key.isAutoRepeat()) held_.remove(place);
    return key.isAutoRepeat();
  }
  const auto held = held_.constFind(place);
  const bool isNew = held == held_.cend() && !key.isAutoRepeat();
  if (isNew && key.type() == QEvent::KeyPress) held_.insert(place, focused);
  if (isNew) return false;
  const bool isWhereItWas = focused && held != held_.cend() && *held == focused;
  return !isWhereItWas || !writes(key, *focused);
}

bool LastInput::eventFilter(QObject* watched, QEvent* event) {
  const auto type = event->type();
  if (type == QEvent::KeyPress) wasKey_ = true;
  if (type == QEvent::MouseButtonPress || type == QEvent::TouchBegin) wasKey_ = false;
  // A key that is a shortcut is not pressed anywhere.
  if (type == QEvent::Shortcut) held_.insert(asked_, nullptr);
  // The file window's keys and places are its own.
  if (!qobject_cast<QQuickWindow*>(watched)) return false;
  switch (type) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
      if (type == QEvent::KeyPress) Q_EMIT keyPressed();
      const auto& key = *static_cast<QKeyEvent*>(event);
      asked_ = placeOf(key);
      if (!acts(key) && !held_.contains(asked_)) return false;
      if (!isHeld(key, static_cast<QWindow*>(watched)->focusObject())) return false;
      event->accept();
      return true;
    }
    case QEvent::FocusIn:
      held_.clear();  // another window heard them come up
      return false;
    case QEvent::FocusOut:
      wasPressed_ = false;
      return false;
    // Also sent when something else has moved below it.
    case QEvent::MouseMove: {
      const auto& move = *static_cast<QMouseEvent*>(event);
      if (std::exchange(pointer_, move.globalPosition()) != move.globalPosition())
        Q_EMIT pointerMoved(move.scenePosition());
      return false;
    }
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: {
      const auto& press = *static_cast<QPointerEvent*>(event);
      place_ = press.points().first().scenePosition();
      wasPressed_ = true;
      // Also as the mouse that it becomes where nothing takes a finger.
      const bool isFinger = press.deviceType() == QInputDevice::DeviceType::TouchScreen;
      if (std::exchange(wasFinger_, isFinger) != isFinger) Q_EMIT fingerChanged();
      return false;
    }
    default:
      return false;
  }
}

}  // namespace ui
