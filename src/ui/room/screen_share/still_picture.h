// A picture that comes from a model, cut to fill its place.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QImage>
#include <QQuickItem>

namespace ui {

class StillPicture : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QImage image READ image WRITE setImage NOTIFY imageChanged FINAL)

 public:
  explicit StillPicture(QQuickItem* parent = nullptr);

  const QImage& image() const { return image_; }
  void setImage(const QImage& image);

 Q_SIGNALS:
  void imageChanged();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& next, const QRectF& before) override;

 private:
  QImage image_;
  bool isNew_ = false;  // since it was last drawn
};

}  // namespace ui
