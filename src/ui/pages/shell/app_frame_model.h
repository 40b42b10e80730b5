// Keeps the frame in step with the program: language, window, and what runs behind all pages.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class AppFrameModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  Q_INVOKABLE void windowResized(double width);

 protected:
  void start() override;

 private:
  bool signedIn_ = false;
};

}  // namespace ui
