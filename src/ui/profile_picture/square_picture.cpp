#include "square_picture.h"

#include <cmath>
#include <memory>

#include <QBuffer>
#include <QFile>
#include <QPromise>
#include <QThreadPool>

#include "platform/photo.h"

namespace ui {
namespace {

constexpr int side = 512;

QByteArray cut(const QString& path, const QRectF& part) {
  QFile file(path);
  if (part.isEmpty() || !file.open(QIODevice::ReadOnly)) return {};
  const QSizeF whole(side / part.width(), side / part.height());
  const QImage photo = platform::readPhoto(file, whole.toSize());
  if (photo.isNull()) return {};
  const int edge = std::max(1, static_cast<int>(std::lround(photo.width() * part.width())));
  const QPoint corner(static_cast<int>(std::lround(photo.width() * part.x())),
                      static_cast<int>(std::lround(photo.height() * part.y())));
  QImage square = photo.copy(QRect(corner, QSize(edge, edge)) & photo.rect());
  if (square.width() > side)
    square = square.scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  QByteArray bytes;
  QBuffer buffer(&bytes);
  square.save(&buffer, square.hasAlphaChannel() ? "png" : "jpg", 90);
  return bytes;
}

}  // namespace

QFuture<QByteArray> squarePicture(const QString& path, const QRectF& part) {
  const auto promise = std::make_shared<QPromise<QByteArray>>();
  promise->start();
  QThreadPool::globalInstance()->start([promise, path, part] {
    promise->addResult(cut(path, part));
    promise->finish();
  });
  return promise->future();
}

}  // namespace ui
