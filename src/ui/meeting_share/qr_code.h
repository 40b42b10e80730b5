// A text as a square code. Its dots are whole pixels, so that they are sharp and equally large.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/widgets/picture_item.h"

namespace ui {

class QrCode : public PictureItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString text READ text WRITE setText NOTIFY textChanged FINAL)

 public:
  const QString& text() const { return text_; }
  void setText(const QString& text);

 Q_SIGNALS:
  void textChanged();

 protected:
  void place(QSGImageNode& node) const override;

 private:
  QString text_;
};

}  // namespace ui
