// How many people one page of the gallery shows, for the window's present shape.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "ui/model/page_model.h"

namespace ui {

class GalleryPageSizeModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool wide MEMBER wide_ NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList options READ options NOTIFY changed FINAL)
  Q_PROPERTY(int chosen READ chosen NOTIFY changed FINAL)

 public:
  QVariantList options() const;
  int chosen() const;
  Q_INVOKABLE void choose(int index);

 protected:
  void start() override;

 private:
  bool wide_ = true;
};

}  // namespace ui
