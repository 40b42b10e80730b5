#include "host/main_window.h"

#include <QPlatformSurfaceEvent>
#include <QScreen>

#include "platform/desktop/window_control.h"

using namespace Qt::StringLiterals;

namespace host {

MainWindow::MainWindow(QQmlEngine& engine) : QQuickView(&engine, nullptr) {
  setTitle(u"Palvora"_s);
  resize(platform::usualWindowSize(*screen()));
  // The desktop's own corner is on no monitor when a lower one stands there. After the size, which
  // would make it the content's position.
  setFramePosition(screen()->availableGeometry().topLeft() + QPoint(10, 10));
  setMinimumSize(QSize(280, 400).boundedTo(size()));
  setResizeMode(SizeRootObjectToView);
  connect(this, &QQuickView::statusChanged, this, [this](Status status) {
    if (status == Ready && !isVisible()) show();
  });
  connect(this, &QQuickWindow::frameSwapped, this, &MainWindow::firstFrameShown,
          static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
}

bool MainWindow::event(QEvent* event) {
  const bool handled = QQuickView::event(event);
  // The application's content may refuse the closing.
  if (event->type() == QEvent::Close && event->isAccepted()) Q_EMIT closed();
  return handled;
}

}  // namespace host
