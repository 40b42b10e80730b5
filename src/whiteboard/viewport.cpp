#include "whiteboard/viewport.h"

#include <algorithm>

#include <QPainter>

namespace whiteboard {
namespace {

constexpr double smallest = 0.1, largest = 8;
constexpr double filled = 0.88;

// From surface to board units at the default offset.
QPointF scaledDown(QPointF point, QSizeF size, double scale) {
  return {point.x() / (size.width() * scale), point.y() / (size.height() * scale)};
}

}  // namespace

QPointF WbViewport::toBoard(QPointF surfacePoint, QSizeF size) const {
  return scaledDown(surfacePoint, size, scale) + offset;
}

QPointF WbViewport::toScreen(QPointF boardPoint, QSizeF size) const {
  const QPointF from = (boardPoint - offset) * scale;
  return {from.x() * size.width(), from.y() * size.height()};
}

WbViewport WbViewport::zoomedAt(QPointF focus, QSizeF size, double newScale) const {
  const double clamped = std::clamp(newScale, smallest, largest);
  return {clamped, toBoard(focus, size) - scaledDown(focus, size, clamped)};
}

WbViewport WbViewport::pannedBy(QPointF movement, QSizeF size) const {
  return {scale, offset - scaledDown(movement, size, scale)};
}

WbViewport WbViewport::fitTo(const std::optional<QRectF>& content) {
  if (!content || content->width() <= 0 || content->height() <= 0) return {};
  const double scale = std::clamp(std::min(filled / content->width(), filled / content->height()),
                                  smallest, largest);
  return {scale, content->center() - QPointF(0.5, 0.5) / scale};
}

void applyViewport(QPainter& painter, QSizeF size, const WbViewport& view) {
  painter.scale(view.scale, view.scale);
  painter.translate(-view.offset.x() * size.width(), -view.offset.y() * size.height());
}

}  // namespace whiteboard
