#include "reactions_model.h"

#include "l10n/localization.h"
#include "providers/room_session/hand_raise.h"
#include "ui/theme/app_colors.h"
#include "ui/widgets/toasts.h"

namespace ui {

using providers::ReactionEvent;

namespace {

// Ids that follow each other are far apart.
double seedOf(const QString& id) {
  const quint32 spread = AppColors::stableHash(id) * 2654435761u;
  return (spread >> 16) / 65536.0;
}

}  // namespace

ReactionsModel::ReactionsModel()
    : flying_([](const ReactionEvent& one) { return one.id; },
              {{"emoji", [](const ReactionEvent& one) { return QVariant(one.emoji); }},
               {"name", [](const ReactionEvent& one) { return QVariant(one.participantName); }},
               {"seed", [](const ReactionEvent& one) { return QVariant(seedOf(one.id)); }}}) {}

void ReactionsModel::start() {
  follow(providers::displayPrefsProvider, [this](const auto& prefs) {
    prefs_ = prefs;
    Q_EMIT changed();
  });
  follow(providers::localHandRaisedProvider, [this](bool raised) {
    handRaised_ = raised;
    Q_EMIT changed();
  });
  follow(providers::reactionsProvider, [this](const auto& all) { flying_.setRows(all); });
}

void ReactionsModel::send(const QString& emoji) {
  container().holder(providers::reactionsProvider)->send(emoji);
}

void ReactionsModel::toggleHand() {
  if (!providers::toggleHand(container(), meetingId_))
    showAppToast(l10n::texts().room_connectingRealtime());
}

}  // namespace ui
