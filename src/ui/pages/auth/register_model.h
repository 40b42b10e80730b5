// The registration page.
#pragma once

#include "account_page_model.h"
#include "ui/model/form_field.h"

namespace ui {

class RegisterModel : public AccountPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* organization READ organization CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)
  Q_PROPERTY(bool wide MEMBER wide_ FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  RegisterModel();

  FormField* name() { return &name_; }
  FormField* organization() { return &organization_; }
  FormField* email() { return &email_; }
  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }
  bool busy() const { return accountBusy() || providerBusy(); }

  Q_INVOKABLE void createAccount();

 private:
  Message checkPassword(const QString& text) const;
  kit::Task<> run();

  FormField name_;
  FormField organization_;
  FormField email_;
  FormField password_;
  FormField repeated_;
  bool wide_ = true;
};

}  // namespace ui
