#include "ui/personal_room/personal_room_settings.h"

#include "ui/navigation/open_page.h"

using namespace Qt::StringLiterals;

namespace ui {

kit::Task<QString> showPersonalRoomSettings(const kit::Container& container) {
  const QVariant number = co_await openPage(container, u"/personal-room/settings"_s);
  co_return number.toString();
}

}  // namespace ui
