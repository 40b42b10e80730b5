#include "gliding_item.h"

namespace ui {

GlidingItem::GlidingItem(QQuickItem* parent) : QQuickItem(parent) {
  way_.setDuration(240);
  way_.setEasingCurve(QEasingCurve::OutCubic);
  connect(&way_, &QVariantAnimation::valueChanged, this, [this](const QVariant& value) {
    if (appears_) setOpacity(static_cast<qreal>(way_.currentTime()) / way_.duration());
    stand(value.toRectF());
  });
  connect(&way_, &QVariantAnimation::stateChanged, this, &GlidingItem::movingChanged);
}

void GlidingItem::setPlace(const QRectF& place) {
  if (place == place_) return;
  place_ = place;
  if (isComponentComplete()) {
    way_.stop();
    if (std::exchange(appears_, false)) setOpacity(1);
    if (glides_ && !now_.isEmpty()) {
      way_.setStartValue(now_);
      way_.setEndValue(place_);
      way_.start();
    } else {
      stand(place_);
    }
  }
  Q_EMIT placeChanged();
}

void GlidingItem::setShift(QPointF shift) {
  if (shift == shift_) return;
  shift_ = shift;
  stand(now_);
  Q_EMIT placeChanged();
}

void GlidingItem::componentComplete() {
  QQuickItem::componentComplete();
  if (!glides_) return stand(place_);
  const QPointF margin(0.04 * place_.width(), 0.04 * place_.height());
  appears_ = true;
  setOpacity(0);
  way_.setStartValue(place_.adjusted(margin.x(), margin.y(), -margin.x(), -margin.y()));
  way_.setEndValue(place_);
  way_.start();
}

void GlidingItem::stand(const QRectF& place) {
  now_ = place;
  setPosition(place.topLeft() + shift_);
  setSize(place.size());
}

}  // namespace ui
