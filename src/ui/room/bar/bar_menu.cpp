#include "bar_menu.h"

namespace ui {

void BarMenu::refresh() {
  const auto before = std::exchange(list_, makeList()).entries();
  if (before != entries()) Q_EMIT entriesChanged();
}

void BarMenu::choose(int value) {
  const MenuList chosenFrom = list_;  // the choice may change the list
  chosenFrom.run(value);
}

}  // namespace ui
