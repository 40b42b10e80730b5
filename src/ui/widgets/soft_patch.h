// A blurred rectangle with round corners: what a shadow is made of. One small picture, sharp at the
// screen's scale, is stretched between its corners.
#pragma once

#include <QColor>
#include <QQuickItem>

namespace ui {

class SoftPatch : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  // Of the rectangle's corners.
  Q_PROPERTY(qreal radius MEMBER radius_ NOTIFY changed FINAL)
  // How far it reaches out of the rectangle, which lies that much inside the item.
  Q_PROPERTY(qreal spread MEMBER spread_ NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER color_ NOTIFY changed FINAL)
 public:
  explicit SoftPatch(QQuickItem* parent = nullptr);

 Q_SIGNALS:
  void changed();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  void redraw();
  QImage picture(qreal scale) const;

  qreal radius_ = 0;
  qreal spread_ = 16;
  QColor color_ = Qt::black;
  QSize drawn_;  // of the picture; none when it has to be made anew
};

}  // namespace ui
