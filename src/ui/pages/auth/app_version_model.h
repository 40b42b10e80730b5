// The program's version, for the small line below the account pages.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class AppVersionModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Empty until it is known.
  Q_PROPERTY(QString version READ version NOTIFY changed FINAL)

 public:
  QString version() const { return version_; }

 protected:
  void start() override;

 private:
  QString version_;
};

}  // namespace ui
