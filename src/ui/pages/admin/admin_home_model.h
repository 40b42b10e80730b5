// What the frame of the administration knows.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "config/brand_config.h"
#include "ui/model/page_model.h"

namespace ui {

class AdminHomeModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString appName READ appName CONSTANT FINAL)

 public:
  QString appName() const { return config::BrandConfig::current().appName; }

 protected:
  void start() override {}
};

}  // namespace ui
