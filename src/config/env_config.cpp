#include "config/env_config.h"

using namespace Qt::StringLiterals;

namespace config {
namespace {

struct Address {
  const char* setting;
  const char* builtIn;
  QString EnvConfig::*field;
};

constexpr Address addresses[] = {
    {"API_BASE_URL", API_BASE_URL, &EnvConfig::apiBaseUrl},
    {"WS_BASE_URL", WS_BASE_URL, &EnvConfig::wsBaseUrl},
    {"LIVEKIT_URL", LIVEKIT_URL, &EnvConfig::liveKitUrl},
    {"WEB_APP_BASE_URL", WEB_APP_BASE_URL, &EnvConfig::webAppBaseUrl},
    {"LEGAL_PAGES_BASE_URL", LEGAL_PAGES_BASE_URL, &EnvConfig::legalPagesBaseUrl},
    {"OFFICE_VIEWER_BASE_URL", OFFICE_VIEWER_BASE_URL, &EnvConfig::officeViewerBaseUrl},
};

Overrides fromEnvironment() {
  Overrides overrides;
  for (const auto& address : addresses)
    overrides[QLatin1StringView(address.setting)] = qEnvironmentVariable(address.setting);
  return overrides;
}

EnvConfig& value() {
  static EnvConfig config = EnvConfig::fromDefines(fromEnvironment());
  return config;
}

}  // namespace

const EnvConfig& EnvConfig::current() { return value(); }

EnvConfig EnvConfig::fromDefines(const Overrides& runtime) {
  EnvConfig config;
  for (const auto& address : addresses) {
    const QString override = runtime.value(QLatin1StringView(address.setting));
    config.*address.field = override.isEmpty() ? QString::fromUtf8(address.builtIn) : override;
  }
  if (config.legalPagesBaseUrl.isEmpty()) config.legalPagesBaseUrl = config.webAppBaseUrl;
  config.environment = u"prod"_s;
  return config;
}

void EnvConfig::replaceCurrent(EnvConfig config) { value() = std::move(config); }

QString EnvConfig::toString() const {
  return u"EnvConfig(environment: "_s + environment + u", apiBaseUrl: "_s + apiBaseUrl + u')';
}

}  // namespace config
