#include "data/repositories/admin_repository.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

Json readObject(const Json& reply) {
  if (!reply.is_object()) throw RecordError("The reply is not an object");
  return reply;
}

// The objects under a key; a value that is no list counts as an empty one.
auto objectsUnder(const char* key) {
  return [key](const Json& reply) {
    const auto items = memberOf(readObject(reply), key);
    return items.is_array() ? strictList<Json>(reply, key) : QList<Json>();
  };
}

QString textOf(const Json& value) {
  if (value.is_null()) return {};
  return value.is_string() ? value.get<QString>() : kit::toJsonText(value);
}

TextMap textMap(const Json& object) {
  TextMap texts;
  for (const auto& [key, value] : object.items())
    texts.insert(QString::fromStdString(key), textOf(value));
  return texts;
}

Json writeMap(const TextMap& texts) {
  Json json = Json::object();
  for (auto it = texts.begin(); it != texts.end(); ++it) json[it.key().toStdString()] = it.value();
  return json;
}

TextMap readSettings(const Json& reply) {
  return textMap(objectIn(memberOf(readObject(reply), "settings")));
}

PlatformMap readPlatforms(const Json& reply) {
  PlatformMap platforms;
  const auto members = memberOf(readObject(reply), "platforms");
  if (!members.is_object()) return platforms;
  for (const auto& [name, texts] : members.items())
    platforms.insert(QString::fromStdString(name), texts.is_object() ? textMap(texts) : TextMap());
  return platforms;
}

Json writeSsoClient(const SsoClientForm& form, bool isNew) {
  Json body = Json::object();
  if (isNew) body["clientKey"] = form.clientKey;
  body["clientName"] = form.clientName;
  body["allowedIps"] = form.allowedIps;
  body["active"] = form.active;
  if (!form.secret.isEmpty()) body["secret"] = form.secret;
  return body;
}

}  // namespace

Task<QList<Json>> AdminRepository::listUsers(const QString& search) {
  kit::QueryItems query;
  if (!search.isEmpty()) query += {u"q"_s, search};
  return reading(client_->get(u"/admin/users"_s, query), objectsUnder("users"));
}
Task<> AdminRepository::setUserActive(Id user, bool active) {
  return finishing(
      client_->put<QString>(ApiEndpoints::adminUserActive(user), Json{{"active", active}}));
}
Task<> AdminRepository::setUserRole(Id user, const QString& role) {
  return finishing(client_->put<QString>(ApiEndpoints::adminUserRole(user), Json{{"role", role}}));
}
Task<> AdminRepository::setUserName(Id user, const QString& name) {
  return finishing(client_->put<QString>(ApiEndpoints::adminUserName(user), Json{{"name", name}}));
}
Task<> AdminRepository::sendPasswordReset(Id user) {
  return finishing(client_->post<QString>(ApiEndpoints::adminUserPasswordReset(user)));
}
Task<std::int64_t> AdminRepository::deleteHost(Id user) {
  return reading(client_->remove(ApiEndpoints::adminUser(user)), [](const Json& reply) {
    std::int64_t days = 30;
    const auto& told = memberOf(reply, "graceDays");
    if (!told.is_null()) readValue("graceDays", told, days);
    return days;
  });
}
Task<> AdminRepository::inviteUser(const QString& name, const QString& email) {
  return finishing(
      client_->post<QString>(u"/admin/users/invite"_s, Json{{"name", name}, {"email", email}}));
}
Task<QList<Json>> AdminRepository::listInvitations() {
  return reading(client_->get(u"/admin/users/invitations"_s), objectsUnder("invitations"));
}
Task<> AdminRepository::reinvite(Id invitation) {
  return finishing(client_->post<QString>(ApiEndpoints::reinvite(invitation)));
}
Task<> AdminRepository::revokeInvitation(Id invitation) {
  return finishing(client_->remove<QString>(ApiEndpoints::invitationById(invitation)));
}

Task<Json> AdminRepository::listHosts(const HostQuery& hosts) {
  kit::QueryItems query;
  for (const auto& [key, value] : kit::QueryItems{{u"q"_s, hosts.q},
                                                  {u"status"_s, hosts.status},
                                                  {u"from"_s, hosts.from},
                                                  {u"to"_s, hosts.to}})
    if (!value.isEmpty()) query += {key, value};
  query += {u"page"_s, QString::number(hosts.page)};
  query += {u"size"_s, QString::number(hosts.size)};
  return reading(client_->get(u"/admin/hosts"_s, query),
                 [](const Json& reply) { return reply.is_object() ? reply : Json::object(); });
}

Task<Json> AdminRepository::getAnalytics(const QString& range) {
  return reading(client_->get(u"/admin/analytics"_s, {{u"range"_s, range}}), readObject);
}
Task<Json> AdminRepository::getStorageStats() {
  return reading(client_->get(u"/admin/storage-stats"_s), readObject);
}
Task<Json> AdminRepository::getServiceHealth() {
  return reading(client_->get(u"/admin/service-health"_s), readObject);
}

Task<TextMap> AdminRepository::getSettings() {
  return reading(client_->get(u"/platform/settings"_s), readSettings);
}
Task<TextMap> AdminRepository::updateSettings(const TextMap& changes) {
  return reading(client_->put(u"/platform/settings"_s, writeMap(changes)), readSettings);
}
Task<TestEmailResult> AdminRepository::sendTestEmail(QString to) {
  const auto read = [](const Json& reply) {
    return TestEmailResult{kit::boolMember(readObject(reply), "success").value_or(false),
                           textOf(memberOf(reply, "message"))};
  };
  try {
    const auto path = u"/platform/settings/test-email"_s;
    co_return co_await reading(client_->post(path, Json{{"to", to}}), read);
  } catch (const core::ApiException& error) {
    if (error.statusCode != 200) throw;
    co_return read(*error.data);
  }
}
Task<QList<Json>> AdminRepository::listSsoClients() {
  return reading(client_->get(u"/platform/sso-clients"_s), objectsUnder("clients"));
}
Task<> AdminRepository::createSsoClient(const SsoClientForm& form) {
  return finishing(client_->post<QString>(u"/platform/sso-clients"_s, writeSsoClient(form, true)));
}
Task<> AdminRepository::updateSsoClient(Id client, const SsoClientForm& form) {
  return finishing(
      client_->put<QString>(ApiEndpoints::ssoClientById(client), writeSsoClient(form, false)));
}
Task<> AdminRepository::deleteSsoClient(Id client) {
  return finishing(client_->remove<QString>(ApiEndpoints::ssoClientById(client)));
}
Task<QList<Json>> AdminRepository::listAudit() {
  return reading(client_->get(u"/platform/sso-audit"_s), objectsUnder("events"));
}
Task<PlatformMap> AdminRepository::getAppUpdates() {
  return reading(client_->get(u"/platform/app-updates"_s), readPlatforms);
}
Task<PlatformMap> AdminRepository::updateAppUpdates(const PlatformMap& platforms) {
  Json body = Json::object();
  for (auto it = platforms.begin(); it != platforms.end(); ++it)
    body[it.key().toStdString()] = writeMap(it.value());
  return reading(client_->put(u"/platform/app-updates"_s, body), readPlatforms);
}

const kit::Provider<std::shared_ptr<AdminRepository>> adminRepositoryProvider{
    "adminRepository", [](kit::Ref ref) {
      return std::make_shared<AdminRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data
