// The settings that are switches, group by group.
#pragma once

#include "ui/forms/switch_table.h"

namespace ui {

class AccountSwitches : public SwitchTable {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(Group group MEMBER group_ FINAL)

 public:
  enum Group {
    Scheduling,
    Notifications,
    NotificationsPage,  // the same in the words of their own page
    Recording,
    Security
  };
  Q_ENUM(Group)

  AccountSwitches();

 protected:
  void start() override;

 private:
  Group group_ = Scheduling;
};

}  // namespace ui
