// The text that invites into somebody's own room.
#pragma once

#include <optional>

#include <QStringList>

#include "data/models/meeting.h"
#include "data/models/user.h"
#include "l10n/localization.h"

namespace ui {

enum class InvitationLength { brief, full };

// The meeting is none when the service did not tell it: the link and the number work all the same.
QString roomInvitationText(const l10n::AppLocalizations& texts, const data::UserModel& user,
                           const std::optional<data::MeetingModel>& room,
                           const QStringList& dialInNumbers, InvitationLength length);

}  // namespace ui
