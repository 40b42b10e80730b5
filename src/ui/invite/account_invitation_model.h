// Invites somebody to have an account, in the words for a host or for any user.
#pragma once

#include "core/errors/unanswered.h"
#include "ui/model/form_model.h"

namespace ui {

struct AccountInvitation {
  QString name;
  QString email;
  friend bool operator==(const AccountInvitation&, const AccountInvitation&) = default;
};

class AccountInvitationModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool toHost MEMBER toHost_ NOTIFY changed FINAL)
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)

 public:
  AccountInvitationModel();
  FormField* name() { return &name_; }
  FormField* email() { return &email_; }
  Q_INVOKABLE void send();

 private:
  bool toHost_ = false;
  FormField name_;
  FormField email_;
  core::LastSent<AccountInvitation> tries_;
};

}  // namespace ui
