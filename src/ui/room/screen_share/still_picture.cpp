#include "still_picture.h"

namespace ui {

void StillPicture::setImage(const QImage& image) {
  if (image == picture()) return;
  setPicture(image);
  Q_EMIT imageChanged();
}

void StillPicture::place(QSGImageNode& node) const {
  const QSizeF whole = picture().size();
  const QSizeF seen = size().scaled(whole, Qt::KeepAspectRatio);
  node.setFiltering(QSGTexture::Linear);
  node.setSourceRect(
      QRectF({(whole.width() - seen.width()) / 2, (whole.height() - seen.height()) / 2}, seen));
  node.setRect(boundingRect());
}

}  // namespace ui
