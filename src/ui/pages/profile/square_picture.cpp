#include "square_picture.h"

#include <memory>

#include <QBuffer>
#include <QFile>
#include <QPromise>
#include <QThreadPool>

#include "platform/photo.h"

namespace ui {
namespace {

constexpr int side = 512;

QByteArray cut(const QString& path) {
  QFile file(path);
  if (!file.open(QIODevice::ReadOnly)) return {};
  const QImage picture = platform::readPhoto(file, {side, side});
  if (picture.isNull()) return {};
  const int edge = std::min(picture.width(), picture.height());
  const QImage square =
      picture.copy((picture.width() - edge) / 2, (picture.height() - edge) / 2, edge, edge);
  QByteArray bytes;
  QBuffer buffer(&bytes);
  square.save(&buffer, square.hasAlphaChannel() ? "png" : "jpg", 90);
  return bytes;
}

}  // namespace

QFuture<QByteArray> squarePicture(const QString& path) {
  const auto promise = std::make_shared<QPromise<QByteArray>>();
  promise->start();
  QThreadPool::globalInstance()->start([promise, path] {
    promise->addResult(cut(path));
    promise->finish();
  });
  return promise->future();
}

}  // namespace ui
