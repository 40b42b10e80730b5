#include "ui/meeting_share/qr_code.h"

#include <algorithm>
#include <cmath>
#include <QQuickWindow>
#include <QSGImageNode>

#include "services/codes/qr_codes.h"

namespace ui {

QrCode::QrCode(QQuickItem* parent) : QQuickItem(parent) { setFlag(ItemHasContents); }

void QrCode::setText(const QString& text) {
  if (text == text_) return;
  text_ = text;
  dots_ = services::drawQrCode(text);
  isNew_ = true;
  update();
  Q_EMIT textChanged();
}

QSGNode* QrCode::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  auto* node = static_cast<QSGImageNode*>(old);
  if (dots_.isNull() || size().isEmpty()) {
    delete node;
    return nullptr;
  }
  if (!node) {
    node = window()->createImageNode();
    node->setOwnsTexture(true);
    node->setFiltering(QSGTexture::Nearest);
    isNew_ = true;
  }
  if (std::exchange(isNew_, false)) node->setTexture(window()->createTextureFromImage(dots_));
  const qreal ratio = window()->effectiveDevicePixelRatio();
  const qreal dot =
      std::max(1.0, std::floor(std::min(width(), height()) * ratio / dots_.width())) / ratio;
  const QSizeF drawn = QSizeF(dots_.size()) * dot;
  const auto whole = [ratio](qreal place) { return std::round(place * ratio) / ratio; };
  node->setRect(QRectF(
      {whole((width() - drawn.width()) / 2), whole((height() - drawn.height()) / 2)}, drawn));
  return node;
}

void QrCode::geometryChange(const QRectF& next, const QRectF& before) {
  QQuickItem::geometryChange(next, before);
  update();
}

}  // namespace ui
