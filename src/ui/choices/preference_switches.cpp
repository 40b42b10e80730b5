#include "preference_switches.h"

#include "providers/choices/chat_previews.h"
#include "providers/choices/switches.h"
#include "services/notifications/notifications.h"

using providers::DisplayPrefs, providers::displayPrefsProvider;
using providers::ScreenSharePrefs, providers::screenSharePrefsProvider;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

Switch chatPreviews() {
  auto one = keptSwitch(displayPrefsProvider, &DisplayPrefs::showChatPreviews,
                        &Texts::room_showChatPreviews, [](const kit::Ref& ref) {
                          ref.watch(services::chatNotificationPermissionProvider);
                          const auto texts = l10n::texts();
                          return providers::chatPreviewDescription(
                              texts, ref, texts.room_showChatPreviewsDesc());
                        });
  one.change = providers::setShowChatPreviewsWithPermission;
  return one;
}

// What happens to reactions only matters as long as they are shown.
Switch ofReactions(bool DisplayPrefs::*flag, Message text, Message description) {
  auto one = keptSwitch(displayPrefsProvider, flag, text, description);
  one.barred = [](const kit::Ref& ref) {
    return ref.watch(displayPrefsProvider).showReactions ? std::nullopt : std::optional(QString());
  };
  return one;
}

Switch sharing(bool ScreenSharePrefs::*flag, Message text, Message description) {
  return keptSwitch(screenSharePrefsProvider, flag, text, description);
}

QList<Switch> switchesOf(PreferenceSwitches::Group group) {
  switch (group) {
    case PreferenceSwitches::Chat:
      return {chatPreviews()};
    case PreferenceSwitches::Reactions:
      return {keptSwitch(displayPrefsProvider, &DisplayPrefs::showReactions,
                         &Texts::room_showReactions, &Texts::room_showReactionsDesc),
              ofReactions(&DisplayPrefs::reactionsAboveToolbar, &Texts::room_reactionsAboveToolbar,
                          &Texts::room_reactionsAboveToolbarDesc),
              ofReactions(&DisplayPrefs::animateEmojis, &Texts::settings_animateEmojis,
                          &Texts::room_animateEmojisDesc),
              ofReactions(&DisplayPrefs::handRaiseChime, &Texts::room_handRaiseChime,
                          &Texts::room_handRaiseChimeDesc)};
    case PreferenceSwitches::OthersShare:
      return {sharing(&ScreenSharePrefs::scaleToFit, &Texts::room_ssScaleToFit,
                      &Texts::room_ssScaleToFitDesc),
              sharing(&ScreenSharePrefs::sideBySide, &Texts::room_ssSideBySide,
                      &Texts::room_ssSideBySideDesc)};
    case PreferenceSwitches::IShare:
      return {sharing(&ScreenSharePrefs::preferWindowShare, &Texts::room_ssPreferWindow,
                      &Texts::room_ssPreferWindowDesc)};
  }
  return {};
}

}  // namespace

void PreferenceSwitches::setGroup(Group group) {
  if (std::exchange(group_, group) != group && isStarted()) start();
}

void PreferenceSwitches::start() { show(switchesOf(group_)); }

bool SharedScreenSize::isFullscreen() const {
  return container().read(screenSharePrefsProvider).enterFullscreenOnView;
}

void SharedScreenSize::setFullscreen(bool on) {
  container().holder(screenSharePrefsProvider)->set(&ScreenSharePrefs::enterFullscreenOnView, on);
}

void SharedScreenSize::start() {
  follow(screenSharePrefsProvider, [this](const auto&) { Q_EMIT changed(); });
}

}  // namespace ui
