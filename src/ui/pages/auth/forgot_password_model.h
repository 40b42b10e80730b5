// Asks the service for a link to choose a new password.
#pragma once

#include "account_page_model.h"
#include "ui/model/form_field.h"

namespace ui {

class ForgotPasswordModel : public AccountPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  Q_PROPERTY(bool sent READ sent NOTIFY changed FINAL)

 public:
  ForgotPasswordModel();

  FormField* email() { return &email_; }
  bool busy() const { return busy_; }
  const QString& error() const { return error_; }
  bool sent() const { return sent_; }

  Q_INVOKABLE void send();

 private:
  kit::Task<> run();

  FormField email_;
  bool busy_ = false;
  bool sent_ = false;
  QString error_;
};

}  // namespace ui
