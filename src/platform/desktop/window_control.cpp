#include "platform/desktop/window_control.h"

#include "platform/desktop/frame_to_come.h"
#include "platform/desktop/x11.h"

namespace platform {
namespace {
constexpr char waylandToken[] = "XDG_ACTIVATION_TOKEN";
// Of a small screen: the window's distance from the edges, and its title bar.
constexpr QSize besideContent(20, 50);

// On Wayland the toolkit takes the token from there.
void handToToolkit(const QByteArray& activationToken) {
  if (!activationToken.isEmpty()) qputenv(waylandToken, activationToken);
}

}  // namespace

QSize usualWindowSize(const QScreen& screen) {
  return QSize(1280, 720).boundedTo(screen.availableSize() - besideContent);
}

void bringToFront(QWindow& window, const QByteArray& activationToken) {
  if (!window.isVisible() || FrameToCome::bringsToFront(window)) return;
  window.setWindowStates(window.windowStates() & ~Qt::WindowMinimized);
  window.raise();
  handToToolkit(activationToken);
  window.requestActivate();
  // Window managers keep programs from taking the focus, but not the user: opening a link is
  // the user's own wish, and this request says so.
  activateOnX11(window);
}

QByteArray activationTokenOfThisStart() {
  const QByteArray token = qgetenv(waylandToken);
  // Older toolkits name the start itself, which desktops take for a token, too.
  return token.isEmpty() ? qgetenv("DESKTOP_STARTUP_ID") : token;
}

void answerThisStart() {
  if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) handToToolkit(activationTokenOfThisStart());
}

void setAlwaysOnTop(QWindow& window, bool on) { window.setFlag(Qt::WindowStaysOnTopHint, on); }

void setFloating(QWindow& window, bool on) {
  constexpr auto floating = Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint;
  window.setFlags(on ? window.flags() | floating : window.flags() & ~floating);
}

}  // namespace platform
