// Hosts and those who are invited to become one, page by page.
#pragma once

#include "data/repositories/admin_repository.h"
#include "kit/state/async_provider.h"

namespace providers {

struct Host {
  std::int64_t userId = 0;  // 0 for who is only invited
  std::int64_t invitationId = 0;
  QString name;
  QString email;
  QString status;  // "ACTIVE", "BLOCKED", "PENDING", …
  std::optional<kit::Instant> createdAt;

  static Host fromJson(const kit::Json& json);
  QString key() const;
  friend bool operator==(const Host&, const Host&) = default;
};

struct HostPage {
  QList<Host> hosts;
  int total = 0;       // on all pages
  int graceDays = 30;  // in which a deleted account can be restored
  friend bool operator==(const HostPage&, const HostPage&) = default;
};

struct HostCounts {
  int total = 0;
  int active = 0;
  int pending = 0;
  int rejected = 0;
  friend bool operator==(const HostCounts&, const HostCounts&) = default;
};

extern const kit::Family<kit::AsyncProvider<HostPage>, data::HostQuery> hostPageProvider;
extern const kit::AsyncProvider<HostCounts> hostCountsProvider;

}  // namespace providers
