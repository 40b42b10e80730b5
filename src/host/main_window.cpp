#include "host/main_window.h"

#include <private/qquickwindow_p.h>
#include <private/qsgabstractsoftwarerenderer_p.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QPlatformSurfaceEvent>
#include <QScreen>

#include "platform/desktop/window_control.h"

using namespace Qt::StringLiterals;

namespace host {
namespace {

// A text field asks for each form that a copied text may have, and waits 5 s each time for a
// program that hangs: minutes in all.
bool pastesNothing(QEvent& event) {
  if (event.type() != QEvent::KeyPress) return false;
  if (!static_cast<QKeyEvent&>(event).matches(QKeySequence::Paste)) return false;
  const auto* const copied = QGuiApplication::clipboard()->mimeData();
  return !copied || copied->formats().isEmpty();
}

}  // namespace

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
  // The toolkit paints only what has changed, and leaves remains of pictures that glide.
  if (rendererInterface()->graphicsApi() == QSGRendererInterface::Software)
    connect(this, &QQuickWindow::beforeRendering, this, [this] {
      static_cast<QSGAbstractSoftwareRenderer*>(QQuickWindowPrivate::get(this)->renderer)
          ->markDirty();
    });
  connect(this, &QQuickWindow::frameSwapped, this, &MainWindow::firstFrameShown,
          static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
}

bool MainWindow::event(QEvent* event) {
  if (pastesNothing(*event)) return true;
  const bool handled = QQuickView::event(event);
  // The application's content may refuse the closing.
  if (event->type() == QEvent::Close && event->isAccepted()) Q_EMIT closed();
  return handled;
}

}  // namespace host
