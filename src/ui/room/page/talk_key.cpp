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

// A control is meant when it shows the keyboard's ring.
TalkKey::Talk::Use useFor(const QObject* item) {
  using enum TalkKey::Talk::Use;
  if (!item) return talks;
  if (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit")) return writes;
  return item->property("visualFocus").toBool() || isInDialog(item) ? presses : talks;
}

}  // namespace

TalkKey::TalkKey(QWindow& window, Press press) : press_(std::move(press)) {
  window.installEventFilter(this);
}

bool TalkKey::eventFilter(QObject* watched, QEvent* event) {
  const bool down = event->type() == QEvent::KeyPress;
  if (isPassingOn_ || (!down && event->type() != QEvent::KeyRelease)) return false;
  const auto& key = *static_cast<QKeyEvent*>(event);
  if (key.key() != Qt::Key_Space) return false;
  // The window's own: without a window manager the program knows of no active one.
  const QObject* const focused = static_cast<QWindow*>(watched)->focusObject();
  if (down) pressed_ = focused;
  const auto use = useFor(focused);
  const auto taken = press_(down ? Talk::Key::down : Talk::Key::up, use);
  if (taken == Talk::Taken::asPress && use == Talk::Use::presses && pressed_ == focused)
    passOn(*watched, key);
  return taken != Talk::Taken::no;
}

void TalkKey::passOn(QObject& window, const QKeyEvent& key) {
  const QPointer<TalkKey> open(this);  // the press may lead out of the meeting
  isPassingOn_ = true;
  for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
    QKeyEvent one(type, key.key(), key.modifiers(), key.nativeScanCode(), key.nativeVirtualKey(),
                  key.nativeModifiers(), key.text());
    QCoreApplication::sendEvent(&window, &one);
  }
  if (open) isPassingOn_ = false;
}

}  // namespace ui
