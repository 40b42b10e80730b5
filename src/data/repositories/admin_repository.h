// Administration of an organisation and of the platform. Most replies are handed on as they come;
// the screens read what they show.
#pragma once

#include <QMap>

#include "data/repositories/replies.h"

namespace data {

using TextMap = QMap<QString, QString>;
using PlatformMap = QMap<QString, TextMap>;  // by "android", "ios", "macos", "linux", "windows"

// Empty texts do not filter.
struct HostQuery {
  QString q;
  QString status;
  QString from;  // "2026-03-01"
  QString to;
  std::int64_t page = 0;
  std::int64_t size = 10;
  friend bool operator==(const HostQuery&, const HostQuery&) = default;
};

// An empty secret leaves the stored one alone.
struct SsoClientForm {
  QString clientKey;  // fixed once the client exists
  QString clientName;
  QString allowedIps;
  bool active = true;
  QString secret;
};

struct TestEmailResult {
  bool success = false;
  QString message;
};

class AdminRepository {
 public:
  template <typename T = void>
  using Task = kit::Task<T>;
  using Json = kit::Json;
  using Id = std::int64_t;

  explicit AdminRepository(std::shared_ptr<core::ApiClient> client) : client_(std::move(client)) {}

  // Users and invitations
  Task<QList<Json>> listUsers(const QString& search = {});
  Task<> setUserActive(Id user, bool active);
  Task<> setUserRole(Id user, const QString& role);
  Task<> setUserName(Id user, const QString& name);
  Task<> sendPasswordReset(Id user);
  Task<std::int64_t> deleteHost(Id user);  // days until the account is gone for good
  Task<> inviteUser(const QString& name, const QString& email);
  Task<QList<Json>> listInvitations();
  Task<> reinvite(Id invitation);
  Task<> revokeInvitation(Id invitation);
  Task<Json> listHosts(const HostQuery& query);

  // Dashboard; the range is "daily", "weekly" or "monthly"
  Task<Json> getAnalytics(const QString& range);
  Task<Json> getStorageStats();
  Task<Json> getServiceHealth();

  // Platform
  Task<TextMap> getSettings();
  Task<TextMap> updateSettings(const TextMap& changes);
  Task<TestEmailResult> sendTestEmail(QString to);
  Task<QList<Json>> listSsoClients();
  Task<> createSsoClient(const SsoClientForm& form);
  Task<> updateSsoClient(Id client, const SsoClientForm& form);
  Task<> deleteSsoClient(Id client);
  Task<QList<Json>> listAudit();
  Task<PlatformMap> getAppUpdates();
  Task<PlatformMap> updateAppUpdates(const PlatformMap& platforms);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<AdminRepository>> adminRepositoryProvider;

}  // namespace data
