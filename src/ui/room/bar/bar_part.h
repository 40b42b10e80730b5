// What the models of the bar and of its menus have in common.
#pragma once

#include "ui/model/page_model.h"

namespace ui {

class BarPart : public PageModel {
  Q_OBJECT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)

 protected:
  // Nobody waits for what a button does. A failure becomes a message as long as the bar is there.
  void perform(kit::Task<> work, const QString& failed) const;

  const QString& meetingId() const { return meetingId_; }

 private:
  static kit::Task<> report(kit::Task<> work, QString failed, Life open);

  QString meetingId_;
};

}  // namespace ui
