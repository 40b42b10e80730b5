// Whether the service asks for a newer version of the program, and what the user said to it.
#pragma once

#include "kit/state/async_provider.h"
#include "storage/storage_service.h"

namespace providers {

enum class AppUpdateAction { none, optional, required };

struct AppUpdateStatus {
  AppUpdateAction action = AppUpdateAction::none;
  std::optional<QString> latestVersion;
  std::optional<QString> downloadUrl;
  std::optional<QString> platform;
  std::optional<std::int64_t> storeBuildCode;

  // What a postponement is remembered by; empty when there is nothing to tell updates apart.
  QString dismissalKey() const;

  friend bool operator==(const AppUpdateStatus&, const AppUpdateStatus&) = default;
};

// Remembers the update that was postponed, for the rest of that day.
class UpdatePromptMemory {
 public:
  UpdatePromptMemory(std::shared_ptr<services::StorageService> storage,
                     std::shared_ptr<kit::Clock> clock)
      : storage_(std::move(storage)), clock_(std::move(clock)) {}

  void remember(const QString& key);
  bool isSilenced(const QString& key) const;

 private:
  std::shared_ptr<services::StorageService> storage_;
  std::shared_ptr<kit::Clock> clock_;
};

// Hands an address to the browser; false when there is none to hand over, or nobody takes it.
using OpenAddress = std::function<bool(const QString& address)>;
extern const kit::Provider<OpenAddress> openAddressProvider;

extern const kit::Provider<std::shared_ptr<UpdatePromptMemory>> updatePromptMemoryProvider;
extern const kit::Provider<AppUpdateStatus> appUpdateStatusProvider;

}  // namespace providers
