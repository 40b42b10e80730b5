// The menus beside the buttons that open the participants and the chat.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_menu.h"

namespace ui {

// Ways to bring others in.
class PeopleMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override { refresh(); }
  MenuList makeList() override;

 private:
  void copyInviteLink() const;
};

class ChatMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override { refresh(); }
  MenuList makeList() override;
};

}  // namespace ui
