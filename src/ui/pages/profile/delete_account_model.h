// Ends the account for good, and with it the session.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "account_change_model.h"

namespace ui {

class DeleteAccountModel : public AccountChangeModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  Q_INVOKABLE void remove();

 protected:
  void start() override {}
};

}  // namespace ui
