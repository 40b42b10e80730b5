// The sign-in page: name, password, and whether both are remembered.
#pragma once

#include "account_page_model.h"
#include "ui/model/form_field.h"

namespace ui {

class LoginModel : public AccountPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* userName READ userName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(bool remember MEMBER remember_ NOTIFY changed FINAL)
  // Not merely filled in with what is remembered.
  Q_PROPERTY(bool passwordTyped MEMBER passwordTyped_ NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  LoginModel();

  FormField* userName() { return &userName_; }
  FormField* password() { return &password_; }
  bool busy() const { return accountBusy() || providerBusy(); }

  Q_INVOKABLE void signIn();

 protected:
  void start() override;

 private:
  void userNameChanged();
  kit::Task<> fillInPassword();
  kit::Task<> run();

  FormField userName_;
  FormField password_;
  QString remembered_;  // the name whose password may be filled in
  bool remember_ = false;
  bool passwordTyped_ = true;
};

}  // namespace ui
