// A picture that comes from a model, cut to fill its place.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/widgets/picture_item.h"

namespace ui {

class StillPicture : public PictureItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QImage image READ picture WRITE setImage NOTIFY imageChanged FINAL)

 public:
  void setImage(const QImage& image);

 Q_SIGNALS:
  void imageChanged();

 protected:
  void place(QSGImageNode& node) const override;
};

}  // namespace ui
