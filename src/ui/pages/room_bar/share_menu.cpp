#include "share_menu.h"

#include "providers/room_view/room_view.h"

using namespace Qt::StringLiterals;

namespace ui {

MenuList ShareMenu::makeList() {
  const auto texts = l10n::texts();
  const auto view = container().holder(providers::roomViewProvider);
  MenuList list;
  list.add(texts.room_shareScreen(), [this] { Q_EMIT shareWanted(); },
           {.icon = u"assets/icons/room/screen_share.svg"_s});
  list.add(texts.room_screenShareSettings(),
           [view] { view->openSettings(providers::SettingsSection::screenShare); },
           {.icon = u"assets/icons/room/device_settings.svg"_s});
  return list;
}

}  // namespace ui
