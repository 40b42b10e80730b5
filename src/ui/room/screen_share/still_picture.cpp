#include "still_picture.h"

#include <QQuickWindow>
#include <QSGImageNode>

namespace ui {

StillPicture::StillPicture(QQuickItem* parent) : QQuickItem(parent) { setFlag(ItemHasContents); }

void StillPicture::setImage(const QImage& image) {
  if (image == image_) return;
  image_ = image;
  isNew_ = true;
  update();
  Q_EMIT imageChanged();
}

QSGNode* StillPicture::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  auto* node = static_cast<QSGImageNode*>(old);
  if (image_.isNull() || size().isEmpty()) {
    delete node;
    return nullptr;
  }
  if (!node) {
    node = window()->createImageNode();
    node->setOwnsTexture(true);
    node->setFiltering(QSGTexture::Linear);
    isNew_ = true;
  }
  if (std::exchange(isNew_, false)) node->setTexture(window()->createTextureFromImage(image_));
  const QSizeF seen = size().scaled(image_.size(), Qt::KeepAspectRatio);
  node->setSourceRect(QRectF((image_.width() - seen.width()) / 2,
                             (image_.height() - seen.height()) / 2, seen.width(), seen.height()));
  node->setRect(boundingRect());
  return node;
}

void StillPicture::geometryChange(const QRectF& next, const QRectF& before) {
  QQuickItem::geometryChange(next, before);
  update();
}

}  // namespace ui
