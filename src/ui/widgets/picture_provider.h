// Brings pictures from the web to the screens: within limits of size and time, decoded only when
// they are photos, away from the window's thread.
#pragma once

#include <QNetworkAccessManager>
#include <QQuickAsyncImageProvider>

class QQmlEngine;

namespace ui {

class PictureProvider final : public QQuickAsyncImageProvider {
 public:
  enum class Shape { whole, round };

  // Each engine needs it once.
  static void addTo(QQmlEngine& engine);

  // Sources for an Image: of an address in the web, of an encoded picture, and of a file that the
  // user has chosen.
  static QUrl at(const QUrl& address, Shape shape);
  static QUrl of(const QByteArray& picture, Shape shape);
  static QUrl ofFile(const QString& path, Shape shape);

  QQuickImageResponse* requestImageResponse(const QString& id, const QSize& size) override;

 private:
  PictureProvider();

  QNetworkAccessManager network_;
};

}  // namespace ui
