// The forms of the administration: a client for single sign-on, a test message.
#pragma once

#include "ui/model/form_choice.h"
#include "ui/model/form_model.h"

namespace ui {

class SsoClientModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qint64 clientId MEMBER clientId_ FINAL)  // 0 for a new one
  Q_PROPERTY(ui::FormField* clientKey READ clientKey CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* allowedIps READ allowedIps CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* secret READ secret CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* active READ active CONSTANT FINAL)

 public:
  SsoClientModel();
  FormField* clientKey() { return &clientKey_; }
  FormField* name() { return &name_; }
  FormField* allowedIps() { return &allowedIps_; }
  FormField* secret() { return &secret_; }
  FormChoice* active() { return &active_; }
  Q_INVOKABLE void save();

 private:
  qint64 clientId_ = 0;
  FormField clientKey_;
  FormField name_;
  FormField allowedIps_;
  FormField secret_;
  FormChoice active_{true};
};

class TestMailModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* address READ address CONSTANT FINAL)

 public:
  TestMailModel();
  FormField* address() { return &address_; }
  bool unsaved() const override { return false; }  // one address is soon typed again
  Q_INVOKABLE void send();

 private:
  FormField address_;
};

}  // namespace ui
