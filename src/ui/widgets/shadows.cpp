/*
 * Gives QML the address of a blurred shadow picture and computes that picture when it is asked
 * for. Shadows writes radius, spread and colour into the address, and ShadowProvider reads them
 * back. Both get the corner from cornerOf after the same rounding, so the borders QML keeps
 * unstretched match the picture. The spread is at least 1 there, as darkness divides by it.
 */
#include "ui/widgets/shadows.h"

#include <cmath>

#include <QImage>
#include <QQuickImageProvider>

namespace ui {
namespace {

int cornerOf(int radius, int spread) { return 2 * spread + radius; }

// How dark the shadow is at a distance from the rectangle's edge, inside below zero.
double darkness(double distance, double spread) {
  // Half at the edge itself; at the full spread, which is 2.2 standard deviations, about 0.014 is
  // left, so the picture can end there.
  return 0.5 * std::erfc(distance / (spread / 2.2) / std::sqrt(2.0));
}

QImage blurred(int radius, int spread, const QColor& color) {
  const int corner = cornerOf(radius, spread), side = 2 * corner + 1;
  // A blurred corner is rounder than the corner itself.
  const double round = std::max<double>(radius, spread);
  // Half the side of the inner square around which the round corners run. Radius 8 and spread 16
  // give corner 40, side 81, round 16 and straight 8.5; it is the smaller of the two plus 0.5, so
  // never negative.
  const double straight = corner + 0.5 - spread - round;
  QImage image(side, side, QImage::Format_ARGB32);
  for (int y = 0; y < side; ++y) {
    auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
    for (int x = 0; x < side; ++x) {
      const double dx = std::abs(x - corner) - straight, dy = std::abs(y - corner) - straight;
      const double outside = std::hypot(std::max(dx, 0.0), std::max(dy, 0.0));
      const double distance = outside + std::min(std::max(dx, dy), 0.0) - round;
      const double alpha = color.alpha() * darkness(distance, spread);
      line[x] = qRgba(color.red(), color.green(), color.blue(), int(std::lround(alpha)));
    }
  }
  return image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

class ShadowProvider : public QQuickImageProvider {
 public:
  ShadowProvider() : QQuickImageProvider(Image) {}

  // The id is "radius/spread/colour", the colour as eight hex digits.
  QImage requestImage(const QString& id, QSize* size, const QSize&) override {
    const auto parts = id.split(u'/');
    if (parts.size() != 3) return {};
    const QImage image =
        blurred(parts[0].toInt(), parts[1].toInt(), QColor::fromRgba(parts[2].toUInt(nullptr, 16)));
    if (size) *size = image.size();
    return image;
  }
};

}  // namespace

Shadows* Shadows::create(QQmlEngine* engine, QJSEngine*) {
  engine->addImageProvider(QStringLiteral("shadow"), new ShadowProvider);
  return new Shadows;
}

QUrl Shadows::source(qreal radius, qreal spread, const QColor& color) const {
  return QUrl(QStringLiteral("image://shadow/%1/%2/%3")
                  .arg(qRound(radius))
                  .arg(std::max(1, qRound(spread)))
                  .arg(color.rgba(), 8, 16, QLatin1Char('0')));
}

int Shadows::corner(qreal radius, qreal spread) const {
  return cornerOf(qRound(radius), std::max(1, qRound(spread)));
}

}  // namespace ui
