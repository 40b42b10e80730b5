// Ends the account for good, and with it the session.
#pragma once

#include "ui/model/form_model.h"

namespace ui {

class DeleteAccountModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  Q_INVOKABLE void remove();
};

}  // namespace ui
