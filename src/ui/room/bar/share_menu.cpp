#include "share_menu.h"

#include "providers/rights/effective_host.h"
#include "providers/room_view/room_view.h"
#include "share_video_model.h"

using namespace Qt::StringLiterals;

namespace ui {

void ShareMenu::start() {
  followAll(providers::effectiveHostProvider, providers::mayProvider(providers::Act::shareScreen));
}

MenuList ShareMenu::makeList() {
  const auto texts = l10n::texts();
  const auto view = container().holder(providers::roomViewProvider);
  MenuList list;
  list.add(texts.room_shareScreen(), [this] { Q_EMIT shareWanted(); },
           {.icon = u"assets/icons/room/screen_share.svg"_s,
            .barred = isBarred(providers::Act::shareScreen)});
  if (container().read(providers::effectiveHostProvider))
    list.add(texts.room_playVideo(), [this] { ShareVideoModel::ask(meetingId()); },
             {.icon = u"assets/icons/room/play_video.svg"_s});
  list.add(texts.room_screenShareSettings(),
           [view] { view->openSettings(providers::SettingsSection::screenShare); },
           {.icon = u"assets/icons/room/device_settings.svg"_s});
  return list;
}

}  // namespace ui
