#include "ui/widgets/icons.h"

#include <QFile>
#include <QHash>
#include <QImage>
#include <QJsonDocument>
#include <QJsonObject>
#include <QPainter>
#include <QQuickImageProvider>
#include <QSvgRenderer>

namespace ui {
namespace {

struct Artwork {
  QByteArray drawing;
  QColor color = Qt::black;
  qreal inset = 0;
  bool directional = false;
};

QHash<QString, Artwork> readArtwork() {
  QFile file(QStringLiteral(":/palvora/icons.json"));
  if (!file.open(QIODevice::ReadOnly)) return {};
  const QJsonObject all = QJsonDocument::fromJson(file.readAll()).object();
  QHash<QString, Artwork> icons;
  icons.reserve(all.size());
  for (auto it = all.begin(); it != all.end(); ++it) {
    const QJsonObject icon = it->toObject();
    Artwork artwork;
    artwork.drawing = icon[QStringLiteral("svg")].toString().toUtf8();
    artwork.inset = icon[QStringLiteral("inset")].toDouble();
    artwork.directional = icon[QStringLiteral("mirror")].toBool();
    const QString color = icon[QStringLiteral("color")].toString();
    if (!color.isEmpty()) artwork.color = QColor(color);
    icons.insert(it.key(), artwork);
  }
  return icons;
}

const Artwork* find(QString name) {
  static const QHash<QString, Artwork> icons = readArtwork();
  static const QLatin1String folder("assets/icons/"), ending(".svg");
  if (name.startsWith(folder)) name.remove(0, folder.size());
  if (name.endsWith(ending)) name.chop(ending.size());
  const auto found = icons.constFind(name);
  return found == icons.cend() ? nullptr : &*found;
}

class IconProvider : public QQuickImageProvider {
 public:
  IconProvider() : QQuickImageProvider(Image) {}

  // The id is the colour as eight hex digits, a slash and the icon's name.
  QImage requestImage(const QString& id, QSize* size, const QSize& requested) override {
    const QColor tint = QColor::fromRgba(id.left(8).toUInt(nullptr, 16));
    const QImage image =
        iconImage(id.mid(9), requested.isValid() ? requested : QSize(24, 24), tint);
    if (size) *size = image.size();
    return image;
  }
};

}  // namespace

Icons* Icons::create(QQmlEngine* engine, QJSEngine*) {
  engine->addImageProvider(QStringLiteral("icon"), new IconProvider);
  return new Icons;
}

QUrl Icons::source(const QString& name, const QColor& color) const {
  if (name.isEmpty()) return {};
  const QString tint = QStringLiteral("%1").arg(color.rgba(), 8, 16, QLatin1Char('0'));
  return QUrl(QStringLiteral("image://icon/") + tint + u'/' + name);
}

bool Icons::isDirectional(const QString& name) const {
  const Artwork* artwork = find(name);
  return artwork && artwork->directional;
}

QImage iconImage(const QString& name, const QSize& size, const QColor& color) {
  const Artwork* artwork = find(name);
  if (!artwork) {
    qWarning("There is no icon named \"%s\"", qUtf8Printable(name));
    return {};
  }
  const QColor paint = color.alpha() == 0 ? artwork->color : color;
  const QByteArray svg =
      "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 256 256\"><g fill=\"" +
      paint.name().toLatin1() + "\">" + artwork->drawing + "</g></svg>";
  QSvgRenderer renderer(svg);
  QImage image(size, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setOpacity(paint.alphaF());
  const qreal side = qMin(size.width(), size.height()) * (1 - 2 * artwork->inset);
  renderer.render(&painter,
                  QRectF((size.width() - side) / 2, (size.height() - side) / 2, side, side));
  return image;
}

}  // namespace ui
