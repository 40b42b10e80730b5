// Changes a host.
#pragma once

#include "ui/model/form_choice.h"
#include "ui/model/form_model.h"

namespace ui {

class EditHostModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qint64 userId MEMBER userId_ FINAL)
  Q_PROPERTY(QString email MEMBER email_ FINAL)
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormChoice* active READ active CONSTANT FINAL)

 public:
  EditHostModel();
  FormField* name() { return &name_; }
  FormChoice* active() { return &active_; }
  // What the host is now: only what differs from it is saved.
  Q_INVOKABLE void remember();
  Q_INVOKABLE void save();
  Q_INVOKABLE void sendReset();

 private:
  kit::Task<> saveChanges();
  kit::Task<> reset();

  qint64 userId_ = 0;
  QString email_;
  FormField name_;
  FormChoice active_{true};
  QString nameBefore_;
  bool activeBefore_ = true;
  bool resetting_ = false;
};

}  // namespace ui
