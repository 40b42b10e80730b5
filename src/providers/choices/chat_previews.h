// The switch "Show chat previews", which stands in the settings and in the meeting room.
#pragma once

#include <optional>

#include "kit/state/container.h"
#include "l10n/app_localizations.h"

namespace providers {

// Keeps the choice; switched on, it asks for the permission to notify too.
void setShowChatPreviewsWithPermission(kit::Container& state, bool on);

// The text below the switch; `base` stands in place of the usual one. It changes with
// services::chatNotificationPermissionProvider, which screens follow.
QString chatPreviewDescription(const l10n::AppLocalizations& texts, const kit::state::Reader& state,
                               const std::optional<QString>& base = {});

}  // namespace providers
