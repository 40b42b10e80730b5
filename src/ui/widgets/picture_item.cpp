/*
 * Holds one image and makes a texture of it only when the scene graph next draws, so setPicture
 * merely stores it and asks for a repaint.
 */
#include "ui/widgets/picture_item.h"

#include <QQuickWindow>

namespace ui {

void PictureItem::setPicture(const QImage& picture) {
  picture_ = picture;
  isNew_ = true;
  update();
}

QSGNode* PictureItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  auto* node = static_cast<QSGImageNode*>(old);
  if (picture_.isNull() || size().isEmpty()) {
    delete node;
    return nullptr;
  }
  if (!node) {
    node = window()->createImageNode();
    node->setOwnsTexture(true);
    // A fresh node has no texture yet, even if an earlier one already showed this picture.
    isNew_ = true;
  }
  if (std::exchange(isNew_, false)) node->setTexture(window()->createTextureFromImage(picture_));
  place(*node);
  return node;
}

void PictureItem::geometryChange(const QRectF& next, const QRectF& before) {
  QQuickItem::geometryChange(next, before);
  update();
}

}  // namespace ui
