// Creates the account that an invitation's link is for.
#pragma once

#include "ui/model/form_field.h"
#include "ui/model/page_model.h"

namespace ui {

class AcceptInviteModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(QString invitedEmail READ invitedEmail NOTIFY changed FINAL)
  Q_PROPERTY(ui::FormField* userName READ userName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)
  Q_PROPERTY(Stage stage READ stage NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)

 public:
  enum Stage { Loading, Creating, Done, Invalid };
  Q_ENUM(Stage)

  AcceptInviteModel();

  QString invitedEmail() const { return invitedEmail_; }
  FormField* userName() { return &userName_; }
  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }
  Stage stage() const { return stage_; }
  bool busy() const { return busy_; }
  QString error() const { return error_; }

  Q_INVOKABLE void createAccount();

 protected:
  void start() override;

 private:
  void setStage(Stage stage);
  kit::Task<> loadInvitation();
  kit::Task<> run();

  QString token_;
  QString invitedEmail_;
  FormField userName_;
  FormField password_;
  FormField repeated_;
  Stage stage_ = Loading;
  bool busy_ = false;
  QString error_;
};

}  // namespace ui
