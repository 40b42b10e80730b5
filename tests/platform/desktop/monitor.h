// One more monitor beside that of the tests, until it is pulled.
#pragma once

#include <qpa/qplatformscreen.h>
#include <qpa/qplatformwindow.h>
#include <qpa/qwindowsysteminterface.h>
#include <QGuiApplication>
#include <QScreen>

namespace platform_test {

class Monitor {
 public:
  explicit Monitor(const QRect& place) : screen_(new Screen(place)) {
    QWindowSystemInterface::handleScreenAdded(screen_);
  }
  ~Monitor() { QWindowSystemInterface::handleScreenRemoved(screen_); }
  Monitor(const Monitor&) = delete;
  Monitor& operator=(const Monitor&) = delete;

  void show(QWindow& window, const QRect& place) const {
    window.setScreen(screen_->screen());
    window.setGeometry(place);
    window.show();
  }

  void become(const QRect& place) const {
    screen_->place = place;
    QWindowSystemInterface::handleScreenGeometryChange(screen_->screen(), place, place);
    QWindowSystemInterface::flushWindowSystemEvents();
  }

  // As when the user chooses larger text.
  void scaleTo(double scale) const {
    screen_->dpi = 96 * scale;
    QWindowSystemInterface::handleScreenLogicalDotsPerInchChange(screen_->screen(), screen_->dpi,
                                                                 screen_->dpi);
    QWindowSystemInterface::flushWindowSystemEvents();
  }

 private:
  struct Screen : QPlatformScreen {
    explicit Screen(const QRect& place) : place(place) {}
    QRect geometry() const override { return place; }
    int depth() const override { return 32; }
    QDpi logicalDpi() const override { return {dpi, dpi}; }
    QDpi logicalBaseDpi() const override { return {96, 96}; }
    QImage::Format format() const override { return QImage::Format_RGB32; }
    // Windows move to these as they are.
    QList<QPlatformScreen*> virtualSiblings() const override {
      QList<QPlatformScreen*> all;
      for (const QScreen* screen : QGuiApplication::screens()) all += screen->handle();
      return all;
    }
    QRect place;
    double dpi = 96;
  };
  Screen* screen_;
};

}  // namespace platform_test
