#include "providers/app/server_config_provider.h"

#include "core/network/api_client.h"
#include "core/utils/server_time.h"
#include "kit/state/today.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString configKey = u"server_config"_s;
constexpr kit::Duration retryDelay = std::chrono::seconds(30);

std::optional<QString> textOf(const kit::Json& object, std::string_view key) {
  const auto text = kit::textMember(object, key).value_or(QString()).trimmed();
  return text.isEmpty() ? std::nullopt : std::optional(text);
}

void setClock(const kit::Json& config, const kit::Clock& clock) {
  auto time = kit::integerMember(config, "serverTime");
  if (const auto text = kit::textMember(config, "serverTime")) {
    bool isNumber = false;
    const auto number = text->toLongLong(&isNumber);
    if (isNumber) time = number;
  }
  if (time) core::updateServerClockOffset(*time, clock);
}

kit::Task<kit::Json> fetched(kit::Ref ref) {
  const auto client = ref.read(core::apiClientProvider);
  const auto clock = ref.read(kit::clockProvider);
  const auto storage = ref.read(services::storageServiceProvider);
  auto answer = co_await client->get(u"/public/config"_s);
  if (!answer.data.is_object()) throw std::runtime_error("the configuration is not an object");
  setClock(answer.data, *clock);
  storage->setString(configKey, kit::toJsonText(answer.data));
  co_return answer.data;
}

void askAgainLater(const kit::Ref& ref) {
  const auto retry = std::make_shared<kit::Timer>(ref.read(kit::clockProvider)->after(
      retryDelay, [ref] { ref.invalidate(serverConfigProvider); }));
  ref.onDispose([retry] { retry->cancel(); });
}

}  // namespace

std::optional<AppUpdatePolicy> ServerConfig::updatePolicyFor(const QString& platform) const {
  const auto* updates = kit::member(values_, "appUpdate");
  const auto* policy = updates ? kit::member(*updates, platform.toStdString()) : nullptr;
  if (!policy || !policy->is_object()) return std::nullopt;
  return AppUpdatePolicy{textOf(*policy, "latestVersion"), textOf(*policy, "minSupportedVersion"),
                         textOf(*policy, "downloadUrl")};
}

QStringList ServerConfig::dialInNumbers() const {
  QStringList numbers;
  const auto* list = kit::member(values_, "dialInNumbers");
  if (!list || !list->is_array()) return numbers;
  for (const auto& entry : *list)
    if (const QString number = entry.is_string() ? entry.get<QString>().trimmed() : QString();
        !number.isEmpty())
      numbers += number;
  return numbers;
}

bool ServerConfig::googleAuthEnabled() const {
  if (const auto text = kit::textMember(values_, "googleAuthEnabled"))
    return text->compare(u"true", Qt::CaseInsensitive) == 0;
  return kit::boolMember(values_, "googleAuthEnabled").value_or(false);
}

kit::Task<ServerConfig> loadServerConfig(kit::Ref ref) {
  ref.watch(kit::ownDayProvider);
  const auto storage = ref.read(services::storageServiceProvider);
  try {
    co_return ServerConfig(co_await fetched(ref));
  } catch (...) {
    kit::logInfo(u"The service's configuration did not come: "_s + kit::currentErrorText());
  }
  if (ref.alive()) askAgainLater(ref);
  const auto text = storage->getString(configKey);
  const auto stored = kit::parseJson(text.value_or(QString()));
  co_return stored && stored->is_object() ? ServerConfig(*stored)
                                          : ServerConfig(kit::Json());
}

const kit::AsyncProvider<ServerConfig> serverConfigProvider{"serverConfig", loadServerConfig};
const kit::Provider<QStringList> dialInNumbersProvider{
    "dialInNumbers", [](kit::Ref ref) {
      return ref.watch(serverConfigProvider).data().value_or(ServerConfig()).dialInNumbers();
    }};
const kit::Provider<bool> googleAuthEnabledProvider{
    "googleAuthEnabled", [](kit::Ref ref) {
      return ref.watch(serverConfigProvider).data().value_or(ServerConfig()).googleAuthEnabled();
    }};
const kit::Provider<bool> appleAuthEnabledProvider{"appleAuthEnabled",
                                                   [](kit::Ref) { return false; }};

}  // namespace providers
