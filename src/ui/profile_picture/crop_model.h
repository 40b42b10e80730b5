// A photo of which a part becomes the signed-in user's picture.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QRectF>
#include <QUrl>

#include "kit/task.h"
#include "ui/model/page_model.h"

namespace ui {

class CropModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QUrl file MEMBER file_ NOTIFY changed FINAL)
  Q_PROPERTY(QByteArray photo MEMBER photo_ NOTIFY changed FINAL)  // instead of a file
  // The whole photo, for an Image.
  Q_PROPERTY(QUrl picture READ picture NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)

 public:
  QUrl picture() const;
  bool busy() const { return busy_; }
  const QString& error() const { return error_; }

  // Sends a part of the photo, in fractions of its width and height.
  Q_INVOKABLE void use(const QRectF& part);

 Q_SIGNALS:
  void finished();

 protected:
  void start() override {}

 private:
  kit::Task<> send(QRectF part);

  QUrl file_;
  QByteArray photo_;
  bool busy_ = false;
  QString error_;
};

}  // namespace ui
