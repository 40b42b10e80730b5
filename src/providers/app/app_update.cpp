#include "providers/app/app_update.h"

#include "core/utils/version_compare.h"
#include "platform/file_hand_over.h"
#include "providers/app/app_version_provider.h"
#include "providers/app/server_config_provider.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString dismissedKey = u"app_update_dismissed_version"_s;
// The service's name for what this program runs on.
const QString platformKey = u"linux"_s;

AppUpdateStatus decide(const QString& version, const AppUpdatePolicy& policy) {
  const auto olderThan = [&](const std::optional<QString>& target) {
    return core::isOlderThan(version, target.value_or(QString()));
  };
  AppUpdateStatus status{.latestVersion = policy.latestVersion,
                         .downloadUrl = policy.downloadUrl,
                         .platform = platformKey};
  if (olderThan(policy.minSupportedVersion))
    status.action = AppUpdateAction::required;
  else if (olderThan(policy.latestVersion))
    status.action = AppUpdateAction::optional;
  else
    return {};
  return status;
}

}  // namespace

QString AppUpdateStatus::dismissalKey() const {
  if (storeBuildCode) return u"play-"_s + QString::number(*storeBuildCode);
  return latestVersion.value_or(QString());
}

void UpdatePromptMemory::remember(const QString& key) {
  const QString today = clock_->now().toDateTime().toString(u"yyyy-MM-dd"_s);
  storage_->setString(dismissedKey, key + u'|' + today);
}

bool UpdatePromptMemory::isSilenced(const QString& key) const {
  const QDate today = clock_->now().toDateTime().date();
  const auto stored = storage_->getString(dismissedKey).value_or(QString()).split(u'|');
  if (stored.size() < 2 || stored[0].trimmed() != key.trimmed()) return false;
  return QDate::fromString(stored[1].trimmed(), Qt::ISODate) == today;
}

const kit::Provider<OpenAddress> openAddressProvider{
    "openAddress", [](kit::Ref) -> OpenAddress { return platform::openWebAddress; }};

const kit::Provider<std::shared_ptr<UpdatePromptMemory>> updatePromptMemoryProvider{
    "updatePromptMemory", [](kit::Ref ref) {
      return std::make_shared<UpdatePromptMemory>(ref.read(services::storageServiceProvider),
                                                  ref.read(kit::clockProvider));
    }};

const kit::Provider<AppUpdateStatus> appUpdateStatusProvider{
    "appUpdateStatus", [](kit::Ref ref) {
      const auto version = ref.watch(appVersionProvider).data().value_or(QString());
      const auto config = ref.watch(serverConfigProvider).data();
      if (version.trimmed().isEmpty() || !config) return AppUpdateStatus();
      const auto policy = config->updatePolicyFor(platformKey);
      return policy ? decide(version, *policy) : AppUpdateStatus();
    }};

}  // namespace providers
