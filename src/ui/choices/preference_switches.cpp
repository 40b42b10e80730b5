#include "preference_switches.h"

#include "providers/choices/switches.h"

using providers::DisplayPrefs, providers::displayPrefsProvider;
using providers::ScreenSharePrefs, providers::screenSharePrefsProvider;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

Switch chatPreviews(Message text, Message description) {
  return keptSwitch(displayPrefsProvider, &DisplayPrefs::showChatPreviews, text, description);
}

// What happens to reactions only matters as long as they are shown.
Switch ofReactions(bool DisplayPrefs::*flag, Message text, Message description) {
  auto one = keptSwitch(displayPrefsProvider, flag, text, description);
  one.barred = [](const kit::Ref& ref) {
    return ref.watch(displayPrefsProvider).showReactions ? std::nullopt : std::optional(QString());
  };
  return one;
}

struct ReactionTexts {
  Message shown, shownNote, above, aboveNote, animatedNote, chime, chimeNote;
};

QList<Switch> reactions(const ReactionTexts& texts) {
  return {
      keptSwitch(displayPrefsProvider, &DisplayPrefs::showReactions, texts.shown, texts.shownNote),
      ofReactions(&DisplayPrefs::reactionsAboveToolbar, texts.above, texts.aboveNote),
      ofReactions(&DisplayPrefs::animateEmojis, &Texts::settings_animateEmojis, texts.animatedNote),
      ofReactions(&DisplayPrefs::handRaiseChime, texts.chime, texts.chimeNote)};
}

Switch sharing(bool ScreenSharePrefs::*flag, Message text, Message description) {
  return keptSwitch(screenSharePrefsProvider, flag, text, description);
}

QList<Switch> switchesOf(PreferenceSwitches::Group group) {
  switch (group) {
    case PreferenceSwitches::Chat:
      return {chatPreviews(&Texts::room_showChatPreviews, &Texts::room_showChatPreviewsDesc)};
    case PreferenceSwitches::ChatInSettings:
      return {chatPreviews(&Texts::settings_showChatPreview, &Texts::settings_showChatPreviewDesc)};
    case PreferenceSwitches::Reactions:
      return reactions({&Texts::room_showReactions, &Texts::room_showReactionsDesc,
                        &Texts::room_reactionsAboveToolbar, &Texts::room_reactionsAboveToolbarDesc,
                        &Texts::room_animateEmojisDesc, &Texts::room_handRaiseChime,
                        &Texts::room_handRaiseChimeDesc});
    case PreferenceSwitches::ReactionsInSettings:
      return reactions({&Texts::settings_showReaction, &Texts::settings_showReactionDesc,
                        &Texts::settings_reactionsAboveToolbar,
                        &Texts::settings_reactionsAboveToolbarDesc,
                        &Texts::settings_animateEmojisDesc, &Texts::settings_handRaiseChime,
                        &Texts::settings_handRaiseChimeDesc});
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
