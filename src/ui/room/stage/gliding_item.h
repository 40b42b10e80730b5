// An item that glides to its new place instead of jumping there.
#pragma once

#include <QQuickItem>
#include <QVariantAnimation>

namespace ui {

class GlidingItem : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QRectF place READ place WRITE setPlace NOTIFY placeChanged FINAL)
  // Added to the place at once: where its surroundings are scrolled to.
  Q_PROPERTY(QPointF shift READ shift WRITE setShift NOTIFY placeChanged FINAL)
  // Whether the next changes are movements. An item that is made while it is true fades in.
  Q_PROPERTY(bool glides MEMBER glides_ NOTIFY glidesChanged FINAL)
  Q_PROPERTY(bool moving READ isMoving NOTIFY movingChanged FINAL)

 public:
  explicit GlidingItem(QQuickItem* parent = nullptr);

  const QRectF& place() const { return place_; }
  void setPlace(const QRectF& place);
  QPointF shift() const { return shift_; }
  void setShift(QPointF shift);
  bool isMoving() const { return way_.state() == QAbstractAnimation::Running; }

  void componentComplete() override;

 Q_SIGNALS:
  void placeChanged();
  void glidesChanged();
  void movingChanged();

 private:
  void stand(const QRectF& place);

  QRectF place_;
  QRectF now_;  // without the shift
  QPointF shift_;
  bool glides_ = false;
  bool appears_ = false;
  QVariantAnimation way_;
};

}  // namespace ui
