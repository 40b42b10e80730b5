#include "app_frame_model.h"

#include "config/brand_config.h"
#include "l10n/localization.h"
#include "providers/account/profile_sync.h"
#include "providers/account/websocket_keep_alive.h"
#include "providers/app/app_router.h"
#include "providers/app/locale_provider.h"
#include "providers/app/ring_provider.h"

namespace ui {

QString AppFrameModel::appName() const { return config::BrandConfig::current().appName; }

void AppFrameModel::start() {
  follow(providers::localeProvider, [](const QString& language) {
    l10n::Localization::instance().setChosenLanguage(language);
  });
  container().read(providers::profileSyncProvider);
  container().read(providers::webSocketKeepAliveProvider);
  container().read(providers::ringProvider);
}

void AppFrameModel::windowResized(double width) {
  container().set(providers::windowWidthProvider, width);
}

}  // namespace ui
