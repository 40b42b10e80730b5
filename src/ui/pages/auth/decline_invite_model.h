// Declines an invitation, after one question.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class DeclineInviteModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString token MEMBER token_ FINAL)
  Q_PROPERTY(ui::DeclineInviteModel::Stage stage READ stage NOTIFY changed FINAL)

 public:
  enum Stage { Asking, Working, Done, Failed };
  Q_ENUM(Stage)

  Stage stage() const { return stage_; }
  Q_INVOKABLE void decline();

 protected:
  void start() override {}

 private:
  void setStage(Stage stage);
  kit::Task<> run();

  QString token_;
  Stage stage_ = Asking;
};

}  // namespace ui
