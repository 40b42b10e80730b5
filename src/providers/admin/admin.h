// What administrators see of the organisation and the platform, as the service sends it: it adds
// members as it likes, and the screens read those they show.
#pragma once

#include "data/repositories/admin_repository.h"
#include "kit/state/async_provider.h"

namespace providers {

enum class AdminList { users, invitations, ssoClients, audit };

struct AdminQuery {
  AdminList list = AdminList::users;
  QString search;  // the service searches among users only
  friend bool operator==(const AdminQuery&, const AdminQuery&) = default;
};

extern const kit::Family<kit::AsyncProvider<QList<kit::Json>>, AdminQuery> adminListProvider;

// The dashboard; the range is "daily", "weekly" or "monthly".
extern const kit::Family<kit::AsyncProvider<kit::Json>, QString> analyticsProvider;
extern const kit::AsyncProvider<kit::Json> storageStatsProvider;
extern const kit::AsyncProvider<kit::Json> serviceHealthProvider;

// The settings of the whole platform stand under an empty name.
extern const kit::AsyncProvider<data::PlatformMap> platformSettingsProvider;
extern const kit::AsyncProvider<data::PlatformMap> appUpdatesProvider;

}  // namespace providers
