// Asks the service for a link to choose a new password.
#pragma once

#include "ui/model/form_model.h"

namespace ui {

class ForgotPasswordModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)

 public:
  ForgotPasswordModel();

  FormField* email() { return &email_; }
  bool unsaved() const override { return false; }  // one address is soon typed again
  Q_INVOKABLE void send();

 private:
  FormField email_;
};

}  // namespace ui
