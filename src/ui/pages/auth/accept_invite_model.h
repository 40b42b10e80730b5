// Creates the account that an invitation's link is for.
#pragma once

#include "core/errors/unanswered.h"
#include "kit/json.h"
#include "ui/model/form_model.h"

namespace ui {

class AcceptInviteModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(QString invitedEmail READ invitedEmail NOTIFY changed FINAL)
  Q_PROPERTY(ui::FormField* userName READ userName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)
  Q_PROPERTY(ui::AcceptInviteModel::Stage stage READ stage NOTIFY changed FINAL)

 public:
  enum Stage { Loading, Creating, Done, Invalid };
  Q_ENUM(Stage)

  AcceptInviteModel();

  QString invitedEmail() const { return invitedEmail_; }
  FormField* userName() { return &userName_; }
  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }
  Stage stage() const { return done() ? Done : stage_; }

  Q_INVOKABLE void createAccount();

 protected:
  void start() override;

 private:
  void setStage(Stage stage);
  kit::Task<> loadInvitation();

  QString token_;
  QString invitedEmail_;
  FormField userName_;
  FormField password_;
  FormField repeated_;
  Stage stage_ = Loading;
  core::LastSent<kit::Json> sent_;
};

}  // namespace ui
