#include "talk_key.h"

#include <QKeyEvent>
#include <QQuickItem>

#include "ui/widgets/layers.h"

namespace ui {
namespace {

bool showsRing(const QObject* item) { return item && item->property("visualFocus").toBool(); }
bool isText(const QObject* item) {
  return item && (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit"));
}

}  // namespace

TalkKey::TalkKey(QWindow& window, Talk talk) : talk_(std::move(talk)) {
  window.installEventFilter(this);
}

bool TalkKey::eventFilter(QObject* watched, QEvent* event) {
  const bool down = event->type() == QEvent::KeyPress;
  const bool isLeft = event->type() == QEvent::FocusOut;
  if (isPassingOn_ || (!down && !isLeft && event->type() != QEvent::KeyRelease)) return false;
  auto* const talk = talk_();
  if (!talk) return false;
  if (isLeft) {
    talk->release();  // another window hears it come up
    return false;
  }
  const auto& key = *static_cast<QKeyEvent*>(event);
  if (key.key() != Qt::Key_Space) {
    if (down && !key.text().isEmpty()) talk->typeOn();  // not Shift, nor a key for the volume
    return false;
  }
  // The window's own: without a window manager the program knows of no active one.
  const QObject* const focused = static_cast<QWindow*>(watched)->focusObject();
  if (down) {
    pressed_ = isInDialog(focused) || showsRing(focused) ? focused : nullptr;
    return !isText(focused) && talk->press();
  }
  const auto taken = talk->release();
  if (taken == providers::PushToTalk::Taken::asTap && pressed_ == focused) passOn(*watched, key);
  return taken != providers::PushToTalk::Taken::no;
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
