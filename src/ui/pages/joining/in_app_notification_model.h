// The notification that stands above the meeting's stage.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class InAppNotificationModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool shown MEMBER shown_ NOTIFY changed FINAL)
  // The last one stays readable while it fades away.
  Q_PROPERTY(QString title MEMBER title_ NOTIFY changed FINAL)
  Q_PROPERTY(QString text MEMBER text_ NOTIFY changed FINAL)

 public:
  Q_INVOKABLE void dismiss();

 protected:
  void start() override;

 private:
  bool shown_ = false;
  QString title_;
  QString text_;
};

}  // namespace ui
