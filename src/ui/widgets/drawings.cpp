#include "ui/widgets/drawings.h"

#include <QImage>
#include <QPainter>
#include <QQuickImageProvider>
#include <QSvgRenderer>

namespace ui {
namespace {

class DrawingProvider : public QQuickImageProvider {
 public:
  DrawingProvider() : QQuickImageProvider(Image) {}

  QImage requestImage(const QString& id, QSize* size, const QSize& requested) override {
    QSvgRenderer renderer(QStringLiteral(":/") + id);
    if (!renderer.isValid()) {
      qWarning("There is no drawing named \"%s\"", qUtf8Printable(id));
      return {};
    }
    const QSize own = renderer.defaultSize();
    if (size) *size = own;
    QImage image(sizeFor(requested, own), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    renderer.render(&painter);
    return image;
  }

 private:
  // A side that is not asked for follows the other.
  static QSize sizeFor(const QSize& requested, const QSize& own) {
    constexpr int any = 1 << 14;
    if (requested.width() <= 0 && requested.height() <= 0) return own;
    const QSize limits(requested.width() > 0 ? requested.width() : any,
                       requested.height() > 0 ? requested.height() : any);
    return own.scaled(limits, Qt::KeepAspectRatio).expandedTo({1, 1});
  }
};

}  // namespace

Drawings* Drawings::create(QQmlEngine* engine, QJSEngine*) {
  engine->addImageProvider(QStringLiteral("drawing"), new DrawingProvider);
  return new Drawings;
}

QUrl Drawings::source(const QString& asset) const {
  return QUrl(QStringLiteral("image://drawing/") + asset);
}

}  // namespace ui
