#include "providers/choices/chat_previews.h"

#include "kit/tasks.h"
#include "providers/choices/switches.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;
using services::ChatNotificationPermission;

namespace providers {
namespace {

kit::Task<> askForPermission(kit::Container& state) {
  const auto notifications = state.read(services::chatNotificationServiceProvider);
  co_await notifications->requestPermission();
  state.invalidate(services::chatNotificationPermissionProvider);
}

}  // namespace

void setShowChatPreviewsWithPermission(kit::Container& state, bool on) {
  state.holder(displayPrefsProvider)->set(&DisplayPrefs::showChatPreviews, on);
  if (on) kit::spawn(askForPermission(state), u"[chat] asking to notify"_s);
}

QString chatPreviewDescription(const l10n::AppLocalizations& texts, const kit::state::Reader& state,
                               const std::optional<QString>& base) {
  const QString description = base.value_or(texts.settings_showChatPreviewDesc());
  const auto permission = state.read(services::chatNotificationPermissionProvider).data();
  const bool inAppOnly = permission == ChatNotificationPermission::denied ||
                         permission == ChatNotificationPermission::unavailable;
  return inAppOnly ? description + u'\n' + texts.settings_chatPreviewInAppOnly() : description;
}

}  // namespace providers
