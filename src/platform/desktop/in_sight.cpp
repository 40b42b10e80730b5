#include "platform/desktop/in_sight.h"

#include <algorithm>

#include <private/qhighdpiscaling_p.h>
#include <qpa/qplatformscreen.h>
#include <qpa/qplatformwindow.h>
#include <qpa/qwindowsysteminterface.h>
#include <QGuiApplication>
#include <QRegion>
#include <QScreen>
#include <QTimer>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace platform {

QRect within(const QRect& area, const QRect& window, const QMargins& frame) {
  const QRect whole = window.marginsAdded(frame);
  const QSize size = whole.size().boundedTo(area.size());
  const QPoint last = area.bottomRight() - QPoint(size.width() - 1, size.height() - 1);
  const QPoint place(std::clamp(whole.x(), area.left(), last.x()),
                     std::clamp(whole.y(), area.top(), last.y()));
  return QRect(place, size).marginsRemoved(frame);
}

void bringIntoSight(QWindow& window, const QMargins& frame) {
  const QRect place = window.geometry();
  // Compared in the monitors' own pixels: scaled, there are gaps between them.
  QRegion hidden(QHighDpi::toNativeWindowGeometry(place.marginsAdded(frame), &window));
  for (const QScreen* screen : QGuiApplication::screens()) hidden -= screen->handle()->geometry();
  if (hidden.isEmpty()) return;
  window.setGeometry(within(window.screen()->availableGeometry(), place, frame));
}

InSight::InSight(QWindow& window) : window_(window) {
  // On Wayland no window knows where it is, and the desktop keeps all in sight.
  if (QGuiApplication::platformName().startsWith("wayland"_L1)) return;
  const auto follow = [this](const QScreen* screen) {
    connect(screen, &QScreen::geometryChanged, this, &InSight::checkSoon);
    connect(screen, &QScreen::logicalDotsPerInchChanged, this, &InSight::measureAnew);
    // Newer versions of Qt tell of another scale by this alone.
    connect(screen, &QScreen::geometryChanged, this, &InSight::measureAnew);
  };
  for (const QScreen* screen : QGuiApplication::screens()) follow(screen);
  connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
  connect(qGuiApp, &QGuiApplication::screenRemoved, this, &InSight::checkSoon);
}

// Window managers that bring windows back themselves go first: they also know where a window was
// when its monitor returns.
void InSight::checkSoon() { QTimer::singleShot(500ms, this, &InSight::check); }

// The toolkit draws in another scale at once, but would leave the content as large as before, with
// its lower part outside the window.
void InSight::measureAnew() {
  const QPlatformWindow* const own = window_.handle();
  if (!own) return;
  // Another size would open it, which takes the keyboard from other programs.
  if (window_.windowStates() & Qt::WindowMinimized)
    return onceItsStateChanges(&InSight::measureAnew);
  using Toolkit = QWindowSystemInterface;
  Toolkit::handleGeometryChange<Toolkit::SynchronousDelivery>(&window_, own->geometry());
  // A window of one size only has just the room that its content needs.
  if (window_.minimumSize() == window_.maximumSize()) window_.resize(window_.minimumSize());
}

void InSight::onceItsStateChanges(void (InSight::*act)()) {
  connect(&window_, &QWindow::windowStateChanged, this, act,
          static_cast<Qt::ConnectionType>(Qt::UniqueConnection | Qt::SingleShotConnection));
}

void InSight::check() {
  // Where a maximised window will be afterwards, the window manager alone knows.
  if (window_.windowStates() != Qt::WindowNoState) return onceItsStateChanges(&InSight::checkSoon);
  bringIntoSight(window_, window_.frameMargins());
}

}  // namespace platform
