#include "providers/admin/admin.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using kit::Json;
using kit::Keep;
using kit::Ref;
using kit::Task;

Task<QList<Json>> loadList(Ref ref, AdminQuery query) {
  const auto admin = ref.read(data::adminRepositoryProvider);
  switch (query.list) {
    case AdminList::users:
      return admin->listUsers(query.search);
    case AdminList::invitations:
      return admin->listInvitations();
    case AdminList::ssoClients:
      return admin->listSsoClients();
    case AdminList::audit:
      break;
  }
  return admin->listAudit();
}

Task<data::PlatformMap> loadSettings(Ref ref) {
  const auto settings = co_await ref.read(data::adminRepositoryProvider)->getSettings();
  co_return data::PlatformMap{{QString(), settings}};
}

}  // namespace

const kit::Family<kit::AsyncProvider<QList<Json>>, AdminQuery> adminListProvider{
    "adminList", loadList, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<Json>, QString> analyticsProvider{
    "analytics",
    [](Ref ref, const QString& range) {
      return ref.read(data::adminRepositoryProvider)->getAnalytics(range);
    },
    Keep::whileUsed};
const kit::AsyncProvider<Json> storageStatsProvider{
    "storageStats",
    [](Ref ref) { return ref.read(data::adminRepositoryProvider)->getStorageStats(); },
    Keep::whileUsed};
const kit::AsyncProvider<Json> serviceHealthProvider{
    "serviceHealth",
    [](Ref ref) { return ref.read(data::adminRepositoryProvider)->getServiceHealth(); },
    Keep::whileUsed};
const kit::AsyncProvider<data::PlatformMap> platformSettingsProvider{"platformSettings",
                                                                     loadSettings, Keep::whileUsed};
const kit::AsyncProvider<data::PlatformMap> appUpdatesProvider{
    "appUpdates", [](Ref ref) { return ref.read(data::adminRepositoryProvider)->getAppUpdates(); },
    Keep::whileUsed};

}  // namespace providers
