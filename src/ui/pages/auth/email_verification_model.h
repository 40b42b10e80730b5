// The dialog for the code that the service has e-mailed to a new address.
#pragma once

#include "core/errors/unanswered.h"
#include "kit/clock.h"
#include "ui/model/form_field.h"
#include "ui/model/page_model.h"

namespace ui {

// True when the address was verified, whatever closed the dialog afterwards.
kit::Task<bool> showEmailVerificationDialog(QString email);

// The address whose sign-in waits for its code; it is taken only once.
std::optional<QString> takeEmailAwaitingVerification(kit::Container& container);

class EmailVerificationModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString email MEMBER email_ FINAL)
  Q_PROPERTY(ui::FormField* code READ code CONSTANT FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(bool verified READ verified NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  Q_PROPERTY(QString info READ info NOTIFY changed FINAL)
  // Until another code may be asked for, as "0:59"; empty when it may.
  Q_PROPERTY(QString waiting READ waiting NOTIFY changed FINAL)

 public:
  EmailVerificationModel();

  FormField* code() { return &code_; }
  bool busy() const { return busy_; }
  bool verified() const { return verified_; }
  QString error() const { return shown(error_); }
  QString info() const { return shown(info_); }
  QString waiting() const;

  Q_INVOKABLE void submit();
  Q_INVOKABLE void resend();

 Q_SIGNALS:
  // Nobody knows whether the code has counted: the sign-in that follows tells.
  void leftToSignIn();

 protected:
  void start() override;

 private:
  void startCooldown();
  void say(Message error, Message info = nullptr);
  void setBusy(bool busy);
  kit::Task<> verify();
  kit::Task<> requestCode();

  QString email_;
  FormField code_;
  core::LastSent<QString> sent_;
  kit::Timer cooldown_;
  int secondsLeft_ = 0;
  bool busy_ = false;
  bool verified_ = false;
  Message error_ = nullptr;
  Message info_ = nullptr;
};

}  // namespace ui
