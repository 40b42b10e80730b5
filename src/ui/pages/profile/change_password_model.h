// Changes the password, or sets the first one of an account that came without.
#pragma once

#include "ui/model/form_model.h"

namespace ui {

class ChangePasswordModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  // There is no password yet: a user name is chosen with it.
  Q_PROPERTY(bool first READ first NOTIFY changed FINAL)
  // Nothing else opens before it is set.
  Q_PROPERTY(bool mandatory READ mandatory NOTIFY changed FINAL)
  Q_PROPERTY(ui::FormField* userName READ userName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* current READ current CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)

 public:
  ChangePasswordModel();

  bool first() const { return first_; }
  bool mandatory() const { return mandatory_; }
  FormField* userName() { return &userName_; }
  FormField* current() { return &current_; }
  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }

  Q_INVOKABLE void save();
  Q_INVOKABLE void logout();

 protected:
  void start() override;

 private:
  FormField userName_;
  FormField current_;
  FormField password_;
  FormField repeated_;
  bool first_ = false;
  bool mandatory_ = false;
};

}  // namespace ui
