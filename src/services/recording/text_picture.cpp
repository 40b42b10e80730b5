#include "services/recording/text_picture.h"

#include <cmath>

#include <QFontMetricsF>
#include <QPainter>
#include <QTextLayout>

using namespace Qt::StringLiterals;

namespace services {
namespace {

constexpr QPointF margin(8, 5);
constexpr double corner = 6;
constexpr QColor plate(0, 0, 0, 0x8C);

QFont labelFont() {
  QFont font(u"Inter"_s);
  font.setPixelSize(14);
  font.setWeight(QFont::Medium);
  return font;
}

}  // namespace

QImage textPicture(const QString& text, int maxWidth) {
  const QFont font = labelFont();
  const QFontMetricsF metrics(font);
  const double room = std::clamp(maxWidth, 0, 400);
  QTextLayout layout(metrics.elidedText(text, Qt::ElideRight, room), font);
  layout.beginLayout();
  QTextLine line = layout.createLine();
  if (line.isValid()) line.setLineWidth(room + 1);
  layout.endLayout();
  // Text from right to left stands at the far end of its line.
  const double width = line.isValid() ? std::ceil(line.naturalTextWidth()) : 0;
  // Signs and letters of other fonts ask for higher lines than they need: all plates are alike.
  const double height = metrics.height();
  const double top = line.isValid() ? line.ascent() - metrics.ascent() : 0;
  const double left = line.isValid() ? line.naturalTextRect().left() : 0;

  QImage picture(static_cast<int>(width + 2 * margin.x()),
                 static_cast<int>(std::ceil(height + 2 * margin.y())),
                 QImage::Format_RGBA8888_Premultiplied);
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(plate);
  painter.drawRoundedRect(QRectF(picture.rect()), corner, corner);
  painter.setPen(Qt::white);
  if (line.isValid()) line.draw(&painter, margin - QPointF(left, top));
  return picture;
}

}  // namespace services
