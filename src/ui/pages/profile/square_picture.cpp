#include "square_picture.h"

#include <memory>

#include <QBuffer>
#include <QImageReader>
#include <QPromise>
#include <QThreadPool>

namespace ui {
namespace {

constexpr int side = 512;

QByteArray cut(const QString& path) {
  QImageReader reader(path);
  reader.setDecideFormatFromContent(true);
  reader.setAutoTransform(true);
  // Large photos are made smaller while they are read, which is quick and spares memory.
  const QSize full = reader.size();
  if (std::min(full.width(), full.height()) > side)
    reader.setScaledSize(full.scaled(side, side, Qt::KeepAspectRatioByExpanding));
  const QImage picture = reader.read();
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
