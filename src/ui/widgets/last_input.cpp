#include "ui/widgets/last_input.h"

#include <QGuiApplication>
#include <QPointerEvent>

namespace ui {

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

bool LastInput::eventFilter(QObject* watched, QEvent* event) {
  const auto type = event->type();
  if (type == QEvent::KeyPress) {
    wasKey_ = true;
    if (watched->isWindowType()) Q_EMIT keyPressed();
    // Held down, it closes one thing and not all that lies below, or a question again and again.
    const auto* const key = static_cast<QKeyEvent*>(event);
    return key->key() == Qt::Key_Escape && key->isAutoRepeat();
  }
  if (type == QEvent::MouseButtonPress || type == QEvent::TouchBegin) {
    wasKey_ = false;
    if (watched->isWindowType())
      place_ = static_cast<QPointerEvent*>(event)->points().first().scenePosition();
  }
  return false;
}

}  // namespace ui
