#include "ui/widgets/soft_patch.h"

#include <cmath>

#include <QImage>
#include <QQuickWindow>
#include <QSGNinePatchNode>

namespace ui {
namespace {

// How dark it is at a distance from the rectangle's edge, inside below zero.
double darkness(double distance, double spread) {
  return 0.5 * std::erfc(distance / (spread / 2.2) / std::sqrt(2.0));
}

}  // namespace

SoftPatch::SoftPatch(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &SoftPatch::changed, this, &SoftPatch::redraw);
}

void SoftPatch::redraw() {
  drawn_ = {};
  update();
}

void SoftPatch::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange) redraw();
  QQuickItem::itemChange(change, data);
}

QImage SoftPatch::picture(qreal scale) const {
  // A blurred corner is rounder than the corner itself.
  const double round = std::max(radius_, spread_);
  const QSize pixels = (QSizeF(drawn_) * scale).toSize();
  // From the middle of that corner's circle, to the outside.
  const auto beyond = [&](int pixel, int count, int side) {
    return std::abs((pixel + 0.5) * side / count - side / 2.0) - (side / 2.0 - spread_ - round);
  };
  QImage image(pixels, QImage::Format_ARGB32);
  for (int y = 0; y < pixels.height(); ++y) {
    auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
    const double dy = beyond(y, pixels.height(), drawn_.height());
    for (int x = 0; x < pixels.width(); ++x) {
      const double dx = beyond(x, pixels.width(), drawn_.width());
      const double outside = std::hypot(std::max(dx, 0.0), std::max(dy, 0.0));
      const double distance = outside + std::min(std::max(dx, dy), 0.0) - round;
      const double alpha = color_.alpha() * darkness(distance, spread_);
      line[x] = qRgba(color_.red(), color_.green(), color_.blue(), int(std::lround(alpha)));
    }
  }
  return image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

QSGNode* SoftPatch::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  auto* node = static_cast<QSGNinePatchNode*>(old);
  // Two corners and what is stretched between them; all of it where there is no room for that.
  const int most = 2 * static_cast<int>(std::ceil(2 * spread_ + radius_)) + 1;
  const QSize size = boundingRect().size().toSize().boundedTo({most, most});
  if (size.isEmpty() || spread_ <= 0) {
    delete node;
    return nullptr;
  }
  if (!node) {
    node = window()->createNinePatchNode();
    drawn_ = {};
  }
  // The software renderer's corners are as large on the screen as in the picture.
  const bool plain = window()->rendererInterface()->graphicsApi() == QSGRendererInterface::Software;
  const qreal scale = plain ? 1 : window()->effectiveDevicePixelRatio();
  if (size != drawn_) {
    drawn_ = size;
    // The node owns it from here on.
    node->setTexture(window()->createTextureFromImage(picture(scale)));
  }
  const int x = (size.width() - 1) / 2, y = (size.height() - 1) / 2;
  node->setDevicePixelRatio(scale);
  node->setPadding(x, y, x, y);
  node->setBounds(boundingRect());
  node->update();
  return node;
}

}  // namespace ui
