#include "talk_key.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QQuickItem>
#include <QWindow>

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

TalkKey::TalkKey(Press press) : press_(std::move(press)) { qGuiApp->installEventFilter(this); }

// A window hands its key events on to its items: only the window's own are heard.
bool TalkKey::eventFilter(QObject* watched, QEvent* event) {
  const bool down = event->type() == QEvent::KeyPress;
  if ((!down && event->type() != QEvent::KeyRelease) || !watched->isWindowType()) return false;
  const auto* const key = static_cast<QKeyEvent*>(event);
  if (key->key() != Qt::Key_Space) return false;
  // A held key comes up and down again and again on some systems.
  const Key what = key->isAutoRepeat() ? Key::repeated : down ? Key::down : Key::up;
  // The window's own: without a window manager the program knows of no active one.
  return press_(what, hasUseForSpace(static_cast<QWindow*>(watched)->focusObject()));
}

}  // namespace ui
