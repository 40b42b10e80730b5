// Chooses a new password with the token of a reset link.
#pragma once

#include "ui/model/form_model.h"

namespace ui {

class ResetPasswordModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(ui::FormField* password READ password CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* repeated READ repeated CONSTANT FINAL)
  Q_PROPERTY(ui::ResetPasswordModel::Stage stage READ stage NOTIFY changed FINAL)

 public:
  enum Stage { Checking, Choosing, Done, Invalid };
  Q_ENUM(Stage)

  ResetPasswordModel();

  FormField* password() { return &password_; }
  FormField* repeated() { return &repeated_; }
  Stage stage() const { return done() ? Done : stage_; }

  Q_INVOKABLE void reset();

 protected:
  void start() override;

 private:
  void setStage(Stage stage);
  kit::Task<> checkToken();

  QString token_;
  FormField password_;
  FormField repeated_;
  Stage stage_ = Checking;
};

}  // namespace ui
