#include "square_picture.h"

#include <cmath>

#include <QBuffer>
#include <QPromise>
#include <QThreadPool>

#include "platform/photo.h"

namespace ui {
namespace {

constexpr int side = 512;

QByteArray cut(QIODevice& source, const QRectF& part) {
  if (part.isEmpty() || !source.open(QIODevice::ReadOnly)) return {};
  const QSizeF whole(side / part.width(), side / part.height());
  const QImage photo = platform::readPhoto(source, whole.toSize());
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

QFuture<QByteArray> squarePicture(std::shared_ptr<QIODevice> photo, const QRectF& part) {
  const auto promise = std::make_shared<QPromise<QByteArray>>();
  promise->start();
  QThreadPool::globalInstance()->start([promise, photo = std::move(photo), part] {
    promise->addResult(cut(*photo, part));
    promise->finish();
  });
  return promise->future();
}

}  // namespace ui
