// Sources for an Image that shows something from the web. It takes no address by itself: it would
// decode whatever comes.
//
//   Image { source: WebPictures.source(file.viewUrl) }
#pragma once

#include <QQmlEngine>

#include "ui/widgets/picture_provider.h"

namespace ui {

class WebPictures : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static WebPictures* create(QQmlEngine* engine, QJSEngine*) {
    PictureProvider::addTo(*engine);
    return new WebPictures;
  }

  // Empty for anything but a web address.
  Q_INVOKABLE static QUrl source(const QString& address) {
    return PictureProvider::at(QUrl(address), PictureProvider::Shape::whole);
  }

 private:
  WebPictures() = default;
};

}  // namespace ui
