// Chooses a new password with the token of a reset link.
#pragma once

#include "account_page_model.h"
#include "ui/model/form_field.h"

namespace ui {

class ResetPasswordModel : public AccountPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)
  Q_PROPERTY(Stage stage READ stage NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  enum Stage { Checking, Choosing, Done, Invalid };
  Q_ENUM(Stage)

  ResetPasswordModel();

  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }
  Stage stage() const { return stage_; }
  const QString& error() const { return error_; }
  bool busy() const { return busy_; }

  Q_INVOKABLE void reset();

 protected:
  void start() override;

 private:
  void setStage(Stage stage);
  kit::Task<> checkToken();
  kit::Task<> run();

  QString token_;
  FormField password_;
  FormField repeated_;
  Stage stage_ = Checking;
  bool busy_ = false;
  QString error_;
};

}  // namespace ui
