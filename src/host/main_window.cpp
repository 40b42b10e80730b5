#include "host/main_window.h"

#include <QPlatformSurfaceEvent>
#include <QScreen>

#include "platform/desktop/window_control.h"

using namespace Qt::StringLiterals;

namespace host {

MainWindow::MainWindow(QQmlEngine& engine) : QQuickView(&engine, nullptr) {
  setTitle(u"Palvora"_s);
  resize(platform::usualWindowSize(*screen()));
  setFramePosition({10, 10});  // After the size, which would make it the content's position.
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
