// Signing in through another service's account, which goes on in the browser.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class ProviderButtonsModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool googleOffered READ googleOffered NOTIFY changed FINAL)
  Q_PROPERTY(bool running READ running NOTIFY changed FINAL)

 public:
  bool googleOffered() const { return googleOffered_; }
  bool running() const { return running_; }

  Q_INVOKABLE void signInWithGoogle();
  Q_INVOKABLE void cancel();

 protected:
  void start() override;

 private:
  kit::Task<> run();

  bool googleOffered_ = false;
  bool running_ = false;
  bool cancelled_ = false;
};

}  // namespace ui
