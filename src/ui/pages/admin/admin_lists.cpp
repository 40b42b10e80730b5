#include "admin_lists.h"

#include "core/utils/server_time.h"
#include "l10n/dates.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using kit::Json;
using providers::AdminList;
using Texts = l10n::AppLocalizations;

QString textOf(const Json& row, const char* member) {
  if (const auto number = kit::integerMember(row, member)) return QString::number(*number);
  return kit::textMember(row, member).value_or(QString());
}

// --- What columns show ---

auto text(const char* member) {
  return [member](const Json& row) { return textOf(row, member); };
}

auto time(const char* member) {
  return [member](const Json& row) {
    const auto at = core::parseServerTime(textOf(row, member));
    return at ? l10n::dayAndTimeText(*at, u"yMMMd"_s) : QString();
  };
}

auto is(const char* member, const char* value) {
  return [member, value](const Json& row) {
    return textOf(row, member).toUpper() == QLatin1StringView(value);
  };
}

bool isActive(const Json& client) { return kit::boolMember(client, "active").value_or(false); }
QString activeText(bool active) {
  return active ? l10n::texts().adminActive() : l10n::texts().adminInactive();
}

qint64 idOf(const Json& row) { return kit::integerMember(row, "id").value_or(0); }

// Older names of the roles are still about.
QString roleOf(const Json& user) {
  const QString role = textOf(user, "role").toUpper();
  if (role == u"ADMIN") return u"OWNER"_s;
  return role.isEmpty() || role == u"USER" ? u"MEMBER"_s : role;
}

QString roleText(const Json& user) {
  const QString role = roleOf(user);
  const auto texts = l10n::texts();
  return role == u"SUPER_ADMIN" ? texts.adminRoleSuperAdmin()
         : role == u"OWNER"     ? texts.adminRoleAdmin()
                                : texts.adminRoleUser();
}

Message invitationState(const Json& invitation) {
  static const std::pair<QStringView, Message> states[] = {
      {u"ACCEPTED", &Texts::adminInviteStatusAccepted},
      {u"EXPIRED", &Texts::adminInviteStatusExpired},
      {u"REVOKED", &Texts::adminInviteStatusRevoked}};
  const QString status = textOf(invitation, "status");
  for (const auto& [name, message] : states)
    if (status == name) return message;
  return &Texts::adminInviteStatusPending;
}

QString secretSource(const Json& client) {
  const QString source = textOf(client, "secretSource");
  return source.isEmpty() ? u"NONE"_s : source;
}

}  // namespace

// --- What all have ---

AdminListModel::AdminListModel(AdminList list, const QList<Rows::Column>& columns)
    : columns_(columns),
      // Rows without an id differ by what they say.
      rows_(
          [](const Json& row) {
            const auto id = idOf(row);
            return id != 0 ? QString::number(id) : kit::toJsonText(row);
          },
          QList<Rows::Column>{{"rowId", idOf}} + columns),
      query_{list, {}} {}

std::shared_ptr<data::AdminRepository> AdminListModel::admin() const {
  return container().read(data::adminRepositoryProvider);
}

void AdminListModel::ask() {
  showList<QList<Json>>(providers::adminListProvider(query_), [this](const QList<Json>& all) {
    QList<Json> found = all;
    found.removeIf([this](const Json& row) { return !fits(row); });
    rows_.setRows(found.mid(page() * pageSize(), pageSize()));
    setTotal(static_cast<int>(found.size()));
  });
}

bool AdminListModel::fits(const Json& row) const {
  if (search().trimmed().isEmpty()) return true;
  return std::ranges::any_of(columns_, [&](const Rows::Column& column) {
    const QVariant value = column.value(row);
    return value.typeId() == QMetaType::QString && finds({value.toString()});
  });
}

bool AdminListModel::narrowed() const {
  return !query_.search.isEmpty() || ListPageModel::narrowed();
}

void AdminListModel::find(const QString& text) {
  constexpr int shortest = 2;  // that the service searches for
  const QString wanted = text.trimmed();
  if (searchesService_) {
    query_.search = wanted.size() < shortest ? QString() : wanted;
    askFromTheFirst();
  } else {
    setSearch(wanted);
    setPage(0);
  }
}

// --- Users ---

AdminUsersModel::AdminUsersModel()
    : AdminListModel(
          AdminList::users,
          {{"name", text("name")},
           {"email", text("email")},
           {"role", roleText},
           {"isAdmin", [](const Json& user) { return roleOf(user) == u"OWNER"; }},
           {"fixed",
            [this](const Json& user) { return roleOf(user) == u"SUPER_ADMIN" || isOneself(user); }},
           {"active", is("status", "ACTIVE")},
           {"state", [](const Json& user) { return activeText(is("status", "ACTIVE")(user)); }}}) {}

bool AdminUsersModel::isOneself(const Json& user) const {
  const auto self = container().read(providers::authNotifierProvider).user();
  return self && self->id == QString::number(idOf(user));
}

void AdminUsersModel::setActive(qint64 user, bool active) {
  act({.call = [admin = admin(), user, active] { return admin->setUserActive(user, active); }});
}

void AdminUsersModel::setAdmin(qint64 user, bool isAdmin) {
  const QString role = isAdmin ? u"OWNER"_s : u"MEMBER"_s;
  act({.call = [admin = admin(), user, role] { return admin->setUserRole(user, role); }});
}

// --- Invitations ---

AdminInvitationsModel::AdminInvitationsModel()
    : AdminListModel(AdminList::invitations,
                     {{"name", text("name")},
                      {"email", text("email")},
                      {"state", [](const Json& one) { return shown(invitationState(one)); }},
                      {"accepted", is("status", "ACCEPTED")},
                      {"pending",
                       [](const Json& one) {
                         return invitationState(one) == &Texts::adminInviteStatusPending;
                       }},
                      {"expires", time("expiresAt")}}) {}

void AdminInvitationsModel::reinvite(qint64 invitation) {
  act({.call = [admin = admin(), invitation] { return admin->reinvite(invitation); },
       .done = l10n::texts().adminReinvited()});
}

void AdminInvitationsModel::revoke(qint64 invitation, const QString& email) {
  const auto texts = l10n::texts();
  act({.call = [admin = admin(), invitation] { return admin->revokeInvitation(invitation); },
       .title = texts.adminRevokeInvitationTitle(),
       .body = texts.adminRevokeInvitationConfirm(email),
       .confirm = texts.adminRevoke()});
}

// --- Single sign-on ---

AdminSsoClientsModel::AdminSsoClientsModel()
    : AdminListModel(
          AdminList::ssoClients,
          {{"name", text("clientName")},
           {"clientKey", text("clientKey")},
           {"allowedIps", text("allowedIps")},
           {"allowed",
            [](const Json& client) {
              const QString list = textOf(client, "allowedIps");
              return list.isEmpty() ? l10n::texts().adminAllowAll() : list;
            }},
           {"secret", secretSource},
           {"hasSecret", [](const Json& client) { return secretSource(client) != u"NONE"; }},
           {"active", isActive},
           {"state", [](const Json& client) { return activeText(isActive(client)); }}}) {}

void AdminSsoClientsModel::remove(qint64 client, const QString& name) {
  const auto texts = l10n::texts();
  act({.call = [admin = admin(), client] { return admin->deleteSsoClient(client); },
       .title = texts.adminDeleteClientTitle(),
       .body = texts.adminDeleteClientConfirm(name),
       .confirm = texts.commonDelete()});
}

AdminAuditModel::AdminAuditModel()
    : AdminListModel(AdminList::audit, {{"time", time("createdAt")},
                                        {"event", text("event")},
                                        {"user", text("email")},
                                        {"ip", text("ip")},
                                        {"result", text("result")},
                                        {"detail", text("detail")}}) {}

}  // namespace ui
