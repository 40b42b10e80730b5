#include "talk_key.h"

#include <QKeyEvent>
#include <QQuickItem>

namespace ui {
namespace {

// In a menu or a dialog the key chooses.
bool isInDialog(const QObject* item) {
  for (auto* at = qobject_cast<const QQuickItem*>(item); at; at = at->parentItem())
    if (at->inherits("QQuickPopupItem")) return !at->parent()->property("showsPage").toBool();
  return false;
}

// Text takes blanks, and a control that shows the keyboard's ring is pressed with this key.
bool hasUseForSpace(const QObject* item) {
  return item && (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit") ||
                  item->property("visualFocus").toBool() || isInDialog(item));
}

}  // namespace

TalkKey::TalkKey(QWindow& window, Press press) : press_(std::move(press)) {
  window.installEventFilter(this);
}

bool TalkKey::eventFilter(QObject* watched, QEvent* event) {
  const bool down = event->type() == QEvent::KeyPress;
  if (!down && event->type() != QEvent::KeyRelease) return false;
  if (static_cast<QKeyEvent*>(event)->key() != Qt::Key_Space) return false;
  // The window's own: without a window manager the program knows of no active one.
  return press_(down ? Key::down : Key::up,
                hasUseForSpace(static_cast<QWindow*>(watched)->focusObject()));
}

}  // namespace ui
