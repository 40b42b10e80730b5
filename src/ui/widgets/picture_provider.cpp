/*
 * Serves pictures to QML under ids that carry the whole request: a letter for the place, one for
 * the shape, then the address, path or bytes in base64. The static functions write such ids and
 * requestImageResponse reads them back. Web pictures are first fetched by load in the thread of
 * network_; the others go straight to decode, which works in the global thread pool and delivers
 * in the application's thread. A response may be gone by then, so it travels as a QPointer.
 */
#include "ui/widgets/picture_provider.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QNetworkDiskCache>
#include <QNetworkReply>
#include <QPainter>
#include <QPainterPath>
#include <QPointer>
#include <QQmlEngine>
#include <QStandardPaths>
#include <QThreadPool>
#include <QTimer>

#include "platform/photo.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using Shape = PictureProvider::Shape;

constexpr auto providerName = "picture"_L1;
constexpr qint64 largestPicture = 32 * 1024 * 1024;
// The first ends a transfer in which nothing moves, the second the whole download, so a server
// that sends a few bytes now and then cannot hold it for ever.
constexpr auto longestSilence = 20s, longestWait = 120s;
constexpr QSize largest(4096, 4096);

// What an Image may ask for: a place and a shape, written into the picture's id.
enum class Place : char { web = 'u', file = 'f', here = 'b' };

struct Wanted {
  QByteArray data;  // the picture itself, its address or its path
  Place place;
  Shape shape;
  QSize size;
};

QUrl sourceOf(Place place, const QByteArray& data, Shape shape) {
  const auto options = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;
  return QUrl(u"image://"_s + providerName + u'/' + QLatin1Char(char(place)) +
              (shape == Shape::round ? u'o' : u'-') + QLatin1String(data.toBase64(options)));
}

// Undoes sourceOf: "foL2E" is a file, round, with the path "/a".
Wanted wantedOf(const QString& id, QSize size) {
  return {QByteArray::fromBase64(id.mid(2).toLatin1(), QByteArray::Base64UrlEncoding),
          Place(id.front().toLatin1()), id.mid(1, 1) == u"o" ? Shape::round : Shape::whole, size};
}

// Scaled to cover the square and cut to its circle.
QImage rounded(const QImage& picture, int side) {
  const QImage scaled =
      picture.scaled(side, side, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
  QImage result(side, side, QImage::Format_ARGB32_Premultiplied);
  result.fill(Qt::transparent);
  QPainter painter(&result);
  painter.setRenderHint(QPainter::Antialiasing);
  QPainterPath circle;
  circle.addEllipse(0, 0, side, side);
  painter.setClipPath(circle);
  // The longer side hangs over equally at both ends: 200 by 100 for a side of 96 is scaled to 192
  // by 96 and drawn at x = -48.
  painter.drawImage((side - scaled.width()) / 2, (side - scaled.height()) / 2, scaled);
  return result;
}

QImage decoded(QByteArray bytes, const Wanted& wanted) {
  QBuffer buffer(&bytes);
  QFile file(QString::fromUtf8(wanted.data));
  // For a file the bytes are only its path, so the buffer over them is left alone.
  QIODevice& source = wanted.place == Place::file ? static_cast<QIODevice&>(file) : buffer;
  if (!source.open(QIODevice::ReadOnly)) return {};
  // An Image that names one side only wants the other to follow.
  const QSize size = wanted.size.isEmpty()
                         ? QSize(1, 1) * std::max(wanted.size.width(), wanted.size.height())
                         : wanted.size;
  // A request for 300 by 0 has become 300 by 300 here. One with neither side is still empty and
  // falls back to 4096 for a whole picture, 96 for a round one.
  if (wanted.shape == Shape::whole)
    return platform::readPhoto(source, size.isEmpty() ? largest : size);
  const int side = size.isEmpty() ? 96 : size.width();
  const QImage picture = platform::readPhoto(source, {side, side});
  return picture.isNull() ? picture : rounded(picture, side);
}

class Response : public QQuickImageResponse {
 public:
  QQuickTextureFactory* textureFactory() const override {
    return QQuickTextureFactory::textureFactoryForImage(image_);
  }
  QString errorString() const override { return image_.isNull() ? u"no picture"_s : QString(); }
  // The image is stored before the signal, as whoever hears it may ask for the texture or the
  // error at once. A null image stands for failure.
  void finish(const QImage& image) {
    image_ = image;
    Q_EMIT finished();
  }

 private:
  QImage image_;
};

// The answer arrives in the response's own thread.
void decode(const QByteArray& bytes, const Wanted& wanted, const QPointer<Response>& response) {
  QThreadPool::globalInstance()->start([bytes, wanted, response] {
    const QImage image = decoded(bytes, wanted);
    QMetaObject::invokeMethod(
        qApp,
        [image, response] {
          // The response lives in this thread, so check and call both happen where its deferred
          // deletion would run.
          if (response) response->finish(image);
        },
        Qt::QueuedConnection);
  });
}

void load(QNetworkAccessManager& network, const Wanted& wanted,
          const QPointer<Response>& response) {
  const QUrl address = QUrl::fromEncoded(wanted.data);
  QNetworkRequest request(address);
  // Faces come again and again; what people send each other stays off the disk. A kept face is
  // asked for again when its time is over, and when there is another one.
  const bool keeps = wanted.shape == Shape::round;
  // A fragment is not sent to the server: the same picture is fetched past the cache, and the
  // answer may still be saved.
  const bool mayBeKept = keeps && !address.hasFragment();
  request.setAttribute(QNetworkRequest::CacheLoadControlAttribute,
                       mayBeKept ? QNetworkRequest::PreferNetwork : QNetworkRequest::AlwaysNetwork);
  request.setAttribute(QNetworkRequest::CacheSaveControlAttribute, keeps);
  QNetworkReply* reply = network.get(request);
  QTimer::singleShot(longestWait, reply, &QNetworkReply::abort);
  QObject::connect(reply, &QNetworkReply::downloadProgress, reply, [reply](qint64 received) {
    // Counts what has really arrived, so it also holds when the server announces no length or a
    // wrong one.
    if (received > largestPicture) reply->abort();
  });
  // Comes after success, error and abort alike, so a response that still exists is finished in
  // each case and its Image does not go on loading.
  QObject::connect(reply, &QNetworkReply::finished, reply, [reply, wanted, response] {
    reply->deleteLater();
    if (reply->error() == QNetworkReply::NoError)
      decode(reply->readAll(), wanted, response);
    else if (response)
      response->finish({});
  });
}

}  // namespace

PictureProvider::PictureProvider() {
  auto* cache = new QNetworkDiskCache(&network_);
  cache->setCacheDirectory(
      QDir(QStandardPaths::writableLocation(QStandardPaths::CacheLocation)).filePath(u"avatars"_s));
  cache->setMaximumCacheSize(32 * 1024 * 1024);
  network_.setCache(cache);
  network_.setTransferTimeout(std::chrono::milliseconds(longestSilence).count());
}

void PictureProvider::addTo(QQmlEngine& engine) {
  // The engine owns the provider. A second call leaves the first one in place, with its network
  // and cache.
  if (!engine.imageProvider(providerName))
    engine.addImageProvider(providerName, new PictureProvider);
}

QUrl PictureProvider::at(const QUrl& address, Shape shape) {
  // Other schemes give an empty source, so a local path cannot come in as a web address.
  const bool onWeb = address.scheme() == u"https" || address.scheme() == u"http";
  return onWeb ? sourceOf(Place::web, address.toEncoded(), shape) : QUrl();
}

QUrl PictureProvider::of(const QByteArray& picture, Shape shape) {
  return sourceOf(Place::here, picture, shape);
}

QUrl PictureProvider::ofFile(const QString& path, Shape shape) {
  return sourceOf(Place::file, path.toUtf8(), shape);
}

QQuickImageResponse* PictureProvider::requestImageResponse(const QString& id, const QSize& size) {
  auto* response = new Response;
  // Moved before anyone else knows of it, since an object can only be sent away from the thread it
  // lives in.
  response->moveToThread(qApp->thread());
  const QPointer<Response> guard(response);
  const auto wanted = wantedOf(id, size);
  if (wanted.place == Place::web)
    QMetaObject::invokeMethod(&network_, [this, wanted, guard] { load(network_, wanted, guard); });
  else
    decode(wanted.data, wanted, guard);
  return response;
}

}  // namespace ui
