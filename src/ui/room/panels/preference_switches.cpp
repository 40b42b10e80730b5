#include "preference_switches.h"

#include "l10n/localization.h"
#include "providers/app/chat_preview_setting.h"
#include "providers/signals/display_prefs.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;
using providers::DisplayPrefs, providers::DisplayPrefsNotifier;
using providers::ScreenSharePrefs, providers::ScreenSharePrefsNotifier;

namespace ui {
namespace {

using Group = PreferenceSwitches::Group;
using Text = QString (l10n::AppLocalizations::*)() const;
using Texts = l10n::AppLocalizations;

struct Switch {
  Group group;
  Text text;
  Text description;
  std::function<bool(const kit::Container&)> read;
  std::function<void(kit::Container&, bool)> write;
  bool needsReactions = false;
};

Switch display(Group group, Text text, Text description, bool DisplayPrefs::*value,
               void (DisplayPrefsNotifier::*set)(bool), bool needsReactions = false) {
  return {
      group,
      text,
      description,
      [=](const auto& values) { return values.read(providers::displayPrefsProvider).*value; },
      [=](auto& values, bool on) { (*values.holder(providers::displayPrefsProvider).*set)(on); },
      needsReactions};
}

Switch sharing(Group group, Text text, Text description, bool ScreenSharePrefs::*value,
               void (ScreenSharePrefsNotifier::*set)(bool)) {
  return {
      group, text, description,
      [=](const auto& values) { return values.read(providers::screenSharePrefsProvider).*value; },
      [=](auto& values, bool on) {
        (*values.holder(providers::screenSharePrefsProvider).*set)(on);
      }};
}

const QList<Switch>& all() {
  using Prefs = DisplayPrefsNotifier;
  using Share = ScreenSharePrefsNotifier;
  static const QList<Switch> switches{
      {Group::Chat, &Texts::room_showChatPreviews, &Texts::room_showChatPreviewsDesc,
       [](const auto& values) {
         return values.read(providers::displayPrefsProvider).showChatPreviews;
       },
       providers::setShowChatPreviewsWithPermission},
      display(Group::Reactions, &Texts::room_showReactions, &Texts::room_showReactionsDesc,
              &DisplayPrefs::showReactions, &Prefs::setShowReactions),
      display(Group::Reactions, &Texts::room_reactionsAboveToolbar,
              &Texts::room_reactionsAboveToolbarDesc, &DisplayPrefs::reactionsAboveToolbar,
              &Prefs::setReactionsAboveToolbar, true),
      display(Group::Reactions, &Texts::settings_animateEmojis, &Texts::room_animateEmojisDesc,
              &DisplayPrefs::animateEmojis, &Prefs::setAnimateEmojis, true),
      display(Group::Reactions, &Texts::room_handRaiseChime, &Texts::room_handRaiseChimeDesc,
              &DisplayPrefs::handRaiseChime, &Prefs::setHandRaiseChime, true),
      sharing(Group::OthersShare, &Texts::room_ssScaleToFit, &Texts::room_ssScaleToFitDesc,
              &ScreenSharePrefs::scaleToFit, &Share::setScaleToFit),
      sharing(Group::OthersShare, &Texts::room_ssSideBySide, &Texts::room_ssSideBySideDesc,
              &ScreenSharePrefs::sideBySide, &Share::setSideBySide),
      sharing(Group::IShare, &Texts::room_ssPreferWindow, &Texts::room_ssPreferWindowDesc,
              &ScreenSharePrefs::preferWindowShare, &Share::setPreferWindowShare)};
  return switches;
}

QList<Switch> of(Group group) {
  QList<Switch> switches;
  for (const auto& one : all())
    if (one.group == group) switches += one;
  return switches;
}

}  // namespace

void PreferenceSwitches::start() {
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &PreferenceSwitches::changed);
  follow(providers::displayPrefsProvider, again);
  follow(providers::screenSharePrefsProvider, again);
  follow(services::chatNotificationPermissionProvider, again);
}

QVariantList PreferenceSwitches::rows() const {
  const auto texts = l10n::texts();
  const bool reactions = container().read(providers::displayPrefsProvider).showReactions;
  QVariantList rows;
  for (const auto& one : of(group_)) {
    QString description = (texts.*one.description)();
    if (group_ == Chat)
      description = providers::chatPreviewDescription(texts, container(), description);
    rows += QVariantMap{{u"text"_s, (texts.*one.text)()},
                        {u"description"_s, description},
                        {u"value"_s, one.read(container())},
                        {u"enabled"_s, reactions || !one.needsReactions}};
  }
  return rows;
}

void PreferenceSwitches::toggle(int row) {
  const auto switches = of(group_);
  if (row < 0 || row >= switches.size()) return;
  switches[row].write(container(), !switches[row].read(container()));
}

bool PreferenceSwitches::entersFullscreen() const {
  return container().read(providers::screenSharePrefsProvider).enterFullscreenOnView;
}

void PreferenceSwitches::setEntersFullscreen(bool on) {
  container().holder(providers::screenSharePrefsProvider)->setEnterFullscreenOnView(on);
}

}  // namespace ui
