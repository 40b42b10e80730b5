// Waits for the account to be known and then leads on, once.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class SplashModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  // The page has been drawn; only then does it lead on.
  Q_INVOKABLE void firstFrame();

 protected:
  void start() override;

 private:
  void maybeNavigate();

  bool drawn_ = false;
  bool navigated_ = false;
};

}  // namespace ui
