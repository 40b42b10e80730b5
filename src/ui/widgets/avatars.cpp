#include "ui/widgets/avatars.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDir>
#include <QImageReader>
#include <QNetworkAccessManager>
#include <QNetworkDiskCache>
#include <QNetworkReply>
#include <QPainter>
#include <QPainterPath>
#include <QPointer>
#include <QQuickAsyncImageProvider>
#include <QStandardPaths>
#include <QThreadPool>

namespace ui {
namespace {

constexpr qint64 largestPicture = 16 * 1024 * 1024;

std::function<QString(const QString&)>& resolver() {
  static std::function<QString(const QString&)> function = [](const QString& url) {
    return url.trimmed();
  };
  return function;
}

// Scaled to cover the square and cut to its circle.
QImage roundPicture(const QByteArray& bytes, const QSize& requested) {
  QBuffer buffer;
  buffer.setData(bytes);
  QImageReader reader(&buffer);
  reader.setAutoTransform(true);
  const QImage picture = reader.read();
  if (picture.isNull()) return {};
  const int side = requested.width() > 0 ? requested.width() : 96;
  const QImage scaled =
      picture.scaled(side, side, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
  QImage result(side, side, QImage::Format_ARGB32_Premultiplied);
  result.fill(Qt::transparent);
  QPainter painter(&result);
  painter.setRenderHint(QPainter::Antialiasing);
  QPainterPath circle;
  circle.addEllipse(0, 0, side, side);
  painter.setClipPath(circle);
  painter.drawImage((side - scaled.width()) / 2, (side - scaled.height()) / 2, scaled);
  return result;
}

class Response : public QQuickImageResponse {
 public:
  QQuickTextureFactory* textureFactory() const override {
    return QQuickTextureFactory::textureFactoryForImage(image_);
  }
  QString errorString() const override {
    return image_.isNull() ? QStringLiteral("no picture") : QString();
  }
  void finish(const QImage& image) {
    image_ = image;
    Q_EMIT finished();
  }

 private:
  QImage image_;
};

// Decodes away from the window's thread; the answer arrives in the response's own thread.
void decode(const QByteArray& bytes, const QSize& size, const QPointer<Response>& response) {
  QThreadPool::globalInstance()->start([bytes, size, response] {
    const QImage image = roundPicture(bytes, size);
    QMetaObject::invokeMethod(
        qApp,
        [image, response] {
          if (response) response->finish(image);
        },
        Qt::QueuedConnection);
  });
}

class Provider : public QQuickAsyncImageProvider {
 public:
  Provider() {
    auto* cache = new QNetworkDiskCache(&network_);
    cache->setCacheDirectory(QDir(QStandardPaths::writableLocation(QStandardPaths::CacheLocation))
                                 .filePath(QStringLiteral("avatars")));
    cache->setMaximumCacheSize(32 * 1024 * 1024);
    network_.setCache(cache);
    network_.setTransferTimeout(20000);
  }

  // The id is "b/" with the picture's bytes or "u/" with its address, in Base64.
  QQuickImageResponse* requestImageResponse(const QString& id, const QSize& size) override {
    auto* response = new Response;
    response->moveToThread(qApp->thread());
    const QByteArray data =
        QByteArray::fromBase64(id.mid(2).toLatin1(), QByteArray::Base64UrlEncoding);
    const QPointer<Response> guard(response);
    if (id.startsWith(u"b/"))
      decode(data, size, guard);
    else
      QMetaObject::invokeMethod(
          &network_, [this, data, size, guard] { load(QUrl::fromEncoded(data), size, guard); });
    return response;
  }

 private:
  void load(const QUrl& url, const QSize& size, const QPointer<Response>& response) {
    QNetworkRequest request(url);
    request.setAttribute(QNetworkRequest::CacheLoadControlAttribute, QNetworkRequest::PreferCache);
    QNetworkReply* reply = network_.get(request);
    QObject::connect(reply, &QNetworkReply::downloadProgress, reply, [reply](qint64 received) {
      if (received > largestPicture) reply->abort();
    });
    QObject::connect(reply, &QNetworkReply::finished, reply, [reply, size, response] {
      reply->deleteLater();
      if (reply->error() == QNetworkReply::NoError)
        decode(reply->readAll(), size, response);
      else if (response)
        response->finish({});
    });
  }

  QNetworkAccessManager network_;
};

}  // namespace

Avatars* Avatars::create(QQmlEngine* engine, QJSEngine*) {
  engine->addImageProvider(QStringLiteral("avatar"), new Provider);
  return new Avatars;
}

QUrl Avatars::source(const QString& pictureUrl, const QVariant& imageBytes) const {
  const auto address = [](QLatin1String kind, const QByteArray& data) {
    const auto options = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;
    return QUrl(QStringLiteral("image://avatar/") + kind + QLatin1String(data.toBase64(options)));
  };
  const QByteArray bytes = imageBytes.toByteArray();
  if (!bytes.isEmpty()) return address(QLatin1String("b/"), bytes);
  const QUrl url(resolver()(pictureUrl));
  const bool onWeb = url.scheme() == u"https" || url.scheme() == u"http";
  return onWeb ? address(QLatin1String("u/"), url.toEncoded()) : QUrl();
}

void Avatars::setAddressResolver(std::function<QString(const QString&)> function) {
  resolver() = std::move(function);
}

}  // namespace ui
