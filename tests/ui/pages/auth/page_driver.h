// A window with the program's pages, used through its keys and its mouse.
#pragma once

#include <QQmlApplicationEngine>

#include "testing/window_driver.h"
#include "ui/model/page_model.h"

// The engine is there before the driver and goes after it.
struct PageWindow {
  PageWindow(kit::Container& container, QSize size, const QString& file) {
    ui::provideContainer(engine, container);
    engine.setInitialProperties({{"width", size.width()}, {"height", size.height()}});
    engine.load(QUrl("qrc:/qt-project.org/imports/Palvora/" + file + ".qml"));
    window = qobject_cast<QQuickWindow*>(engine.rootObjects().value(0));
    if (!window) throw std::runtime_error("the window did not load");
  }
  QQmlApplicationEngine engine;
  QQuickWindow* window = nullptr;
};

class PageDriver : private PageWindow, public testing_kit::WindowDriver {
 public:
  // `window` names the QML file of another window than the usual one.
  PageDriver(kit::Container& container, QSize size,
             const QString& window = QStringLiteral("Shot/PageWindow"))
      : PageWindow(container, size, window), WindowDriver(*PageWindow::window) {
    activate();
  }

  // Pages that were closed go now, not after their container.
  ~PageDriver() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }

  using WindowDriver::window;
};
