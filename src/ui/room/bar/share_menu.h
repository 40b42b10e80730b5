// The menu beside the button that shares the screen.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_menu.h"

namespace ui {

class ShareMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT

 Q_SIGNALS:
  void shareWanted();

 protected:
  void start() override;
  MenuList makeList() override;
};

}  // namespace ui
