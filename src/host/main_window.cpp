#include "host/main_window.h"

#include <QPlatformSurfaceEvent>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace host {
namespace {

// Of a small screen: the window's distance from the edges, and its title bar.
constexpr QSize besideContent(20, 50);

}  // namespace

MainWindow::MainWindow() {
  setTitle(u"Palvora"_s);
  resize(QSize(1280, 720).boundedTo(screen()->availableSize() - besideContent));
  setFramePosition({10, 10});  // After the size, which would make it the content's position.
  setMinimumSize({280, 400});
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
