#include "platform/desktop/letter_keys.h"

#include <qpa/qwindowsysteminterface.h>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QWindow>

namespace platform {
namespace {

struct Row {
  quint32 first;  // as X11 and Wayland count keys
  QLatin1String letters;
};
constexpr Row rows[] = {{24, QLatin1String("QWERTYUIOP")},
                        {38, QLatin1String("ASDFGHJKL")},
                        {52, QLatin1String("ZXCVBNM")}};

int latinKeyAt(quint32 place) {
  for (const auto& [first, letters] : rows)
    if (place >= first && place - first < quint32(letters.size()))
      return letters[int(place - first)].unicode();
  return 0;
}

// With Shift, the Z of Arabic keyboards types "~", which stands on no letter of Latin ones.
bool isOfOtherScript(int key) {
  constexpr int firstAfterLatin = 0x370;
  return key == Qt::Key_AsciiTilde || (key >= firstAfterLatin && key < Qt::Key_Escape);
}

}  // namespace

LetterKeys::LetterKeys() { qGuiApp->installEventFilter(this); }

bool LetterKeys::eventFilter(QObject* watched, QEvent* event) {
  if (event->type() != QEvent::KeyPress || !watched->isWindowType()) return false;
  const auto& key = *static_cast<QKeyEvent*>(event);
  if (!key.modifiers().testFlag(Qt::ControlModifier) || !isOfOtherScript(key.key())) return false;
  const int latin = latinKeyAt(key.nativeScanCode());
  if (latin == 0) return false;
  // The whole way of a key, as it may be a shortcut, with the place by which it is known again.
  auto& window = *static_cast<QWindow*>(watched);
  if (QWindowSystemInterface::handleShortcutEvent(&window, key.timestamp(), latin, key.modifiers(),
                                                  key.nativeScanCode(), 0, 0))
    return true;
  QKeyEvent meant(QEvent::KeyPress, latin, key.modifiers(), key.nativeScanCode(), 0, 0);
  meant.setTimestamp(key.timestamp());
  QCoreApplication::sendEvent(&window, &meant);
  return meant.isAccepted();
}

}  // namespace platform
