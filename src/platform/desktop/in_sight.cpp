#include "platform/desktop/in_sight.h"

#include <algorithm>

#include <qpa/qplatformscreen.h>
#include <qpa/qplatformwindow.h>
#include <QGuiApplication>
#include <QRegion>
#include <QScreen>
#include <QTimer>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace platform {
namespace {

// Compared in the monitors' own pixels: scaled, there are gaps between them.
bool isWhole(const QPlatformWindow& window) {
  QRegion hidden(window.geometry().marginsAdded(window.frameMargins()));
  for (const QScreen* screen : QGuiApplication::screens()) hidden -= screen->handle()->geometry();
  return hidden.isEmpty();
}

}  // namespace

QRect within(const QRect& area, const QRect& window) {
  const QSize size = window.size().boundedTo(area.size());
  const QPoint last = area.bottomRight() - QPoint(size.width() - 1, size.height() - 1);
  return {
      {std::clamp(window.x(), area.left(), last.x()), std::clamp(window.y(), area.top(), last.y())},
      size};
}

InSight::InSight(QWindow& window) : window_(window) {
  // On Wayland no window knows where it is, and the desktop keeps all in sight.
  if (QGuiApplication::platformName().startsWith("wayland"_L1)) return;
  const auto follow = [this](const QScreen* screen) {
    connect(screen, &QScreen::geometryChanged, this, &InSight::checkSoon);
  };
  for (const QScreen* screen : QGuiApplication::screens()) follow(screen);
  connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
  connect(qGuiApp, &QGuiApplication::screenRemoved, this, &InSight::checkSoon);
}

// Window managers that bring windows back themselves go first: they also know where a window was
// when its monitor returns.
void InSight::checkSoon() { QTimer::singleShot(500ms, this, &InSight::check); }

void InSight::check() {
  // Where a maximised window will be afterwards, the window manager alone knows.
  if (window_.windowStates() != Qt::WindowNoState) {
    connect(&window_, &QWindow::windowStateChanged, this, &InSight::checkSoon,
            static_cast<Qt::ConnectionType>(Qt::UniqueConnection | Qt::SingleShotConnection));
    return;
  }
  if (!window_.handle() || isWhole(*window_.handle())) return;
  const QRect frame = window_.frameGeometry();
  const QRect place = within(window_.screen()->availableGeometry(), frame);
  window_.resize(window_.size() - (frame.size() - place.size()));
  window_.setFramePosition(place.topLeft());
}

}  // namespace platform
