// The base of items that draw one picture held in memory; each says where and how.
#pragma once

#include <QImage>
#include <QQuickItem>
#include <QSGImageNode>

namespace ui {

class PictureItem : public QQuickItem {
  Q_OBJECT

 public:
  explicit PictureItem(QQuickItem* parent = nullptr) : QQuickItem(parent) {
    setFlag(ItemHasContents);
  }

 protected:
  const QImage& picture() const { return picture_; }
  void setPicture(const QImage& picture);
  virtual void place(QSGImageNode& node) const = 0;

  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) final;
  void geometryChange(const QRectF& next, const QRectF& before) override;

 private:
  QImage picture_;
  bool isNew_ = false;  // since it was last drawn
};

}  // namespace ui
