#include "ui/meeting_share/qr_code.h"

#include <algorithm>
#include <cmath>

#include <QQuickWindow>

#include "services/codes/qr_codes.h"

namespace ui {

void QrCode::setText(const QString& text) {
  if (text == text_) return;
  text_ = text;
  setPicture(services::drawQrCode(text));
  Q_EMIT textChanged();
}

void QrCode::place(QSGImageNode& node) const {
  const qreal ratio = window()->effectiveDevicePixelRatio();
  const qreal dot =
      std::max(1.0, std::floor(std::min(width(), height()) * ratio / picture().width())) / ratio;
  const QSizeF drawn = QSizeF(picture().size()) * dot;
  const auto whole = [ratio](qreal place) { return std::round(place * ratio) / ratio; };
  node.setFiltering(QSGTexture::Nearest);
  node.setRect(QRectF(
      {whole((width() - drawn.width()) / 2), whole((height() - drawn.height()) / 2)}, drawn));
}

}  // namespace ui
