// What the meeting service tells everybody: its clock, the newest version, telephone numbers.
#pragma once

#include <optional>

#include <QStringList>

#include "kit/json.h"
#include "kit/state/async_provider.h"

namespace providers {

struct AppUpdatePolicy {
  std::optional<QString> latestVersion;
  std::optional<QString> minSupportedVersion;
  std::optional<QString> downloadUrl;
  friend bool operator==(const AppUpdatePolicy&, const AppUpdatePolicy&) = default;
};

class ServerConfig {
 public:
  explicit ServerConfig(kit::Json values = kit::Json::object()) : values_(std::move(values)) {}

  // False for the one that stands in for what nobody knows.
  bool isKnown() const { return values_.is_object(); }
  // None when the service says nothing of the platform ("windows", "linux", …).
  std::optional<AppUpdatePolicy> updatePolicyFor(const QString& platform) const;
  QStringList dialInNumbers() const;
  bool googleAuthEnabled() const;

  friend bool operator==(const ServerConfig&, const ServerConfig&) = default;

 private:
  kit::Json values_;
};

kit::Task<ServerConfig> loadServerConfig(kit::Ref ref);

// Read anew every day. Without the service it is the one received last, else an unknown one, and the
// service is asked again now and then until it answers. Never an error.
extern const kit::AsyncProvider<ServerConfig> serverConfigProvider;

extern const kit::Provider<QStringList> dialInNumbersProvider;
extern const kit::Provider<bool> googleAuthEnabledProvider;
// This platform does not offer it.
extern const kit::Provider<bool> appleAuthEnabledProvider;

}  // namespace providers
