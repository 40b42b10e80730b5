#include "hosts_model.h"

#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using providers::Host;
using Texts = l10n::AppLocalizations;

const struct {
  QLatin1StringView code;
  QString (Texts::*text)() const;
  QLatin1StringView tone;
} hostStates[] = {
    {"ACTIVE"_L1, &Texts::adminActive, "success"_L1},
    {"BLOCKED"_L1, &Texts::hosts_statusBlocked, "danger"_L1},
    {"PENDING"_L1, &Texts::hosts_statusPending, "warning"_L1},
    {"EXPIRED"_L1, &Texts::hosts_statusExpired, ""_L1},
    {"REJECTED"_L1, &Texts::hosts_rejected, "danger"_L1},
    {"REVOKED"_L1, &Texts::adminInviteStatusRevoked, ""_L1},
    {"ACCEPTED"_L1, &Texts::adminInviteStatusAccepted, "success"_L1},
};

QString stateText(const Host& host) {
  for (const auto& state : hostStates)
    if (host.status == state.code) return (l10n::texts().*state.text)();
  return l10n::texts().adminInviteStatusRevoked();
}

QString stateTone(const Host& host) {
  for (const auto& state : hostStates)
    if (host.status == state.code) return state.tone;
  return {};
}

kit::Task<> deleteHost(std::shared_ptr<data::AdminRepository> admin, std::int64_t user) {
  co_await admin->deleteHost(user);
}

}  // namespace

HostsModel::HostsModel()
    : hosts_(&Host::key, {{"key", &Host::key},
                          {"name", &Host::name},
                          {"email", &Host::email},
                          {"userId", &Host::userId},
                          {"own",
                           [this](const Host& host) {
                             return QString::number(host.userId) ==
                                    container().read(providers::accountIdProvider);
                           }},
                          {"active", [](const Host& host) { return host.status == "ACTIVE"; }},
                          {"state", stateText},
                          {"tone", stateTone},
                          {"invited", [](const Host& host) { return host.userId == 0; }},
                          {"pending", [](const Host& host) { return host.status == "PENDING"; }},
                          {"created", [](const Host& host) {
                             return host.createdAt ? l10n::dateText(*host.createdAt, u"MMM d, y"_s)
                                                   : QString();
                           }}}) {}

void HostsModel::start() {
  follow(providers::hostCountsProvider, [this](const auto&) { Q_EMIT changed(); });
  ask();
}

void HostsModel::ask() {
  query_.page = page();
  query_.size = pageSize();
  showList<providers::HostPage>(providers::hostPageProvider(query_), [this](const auto& page) {
    graceDays_ = page.graceDays;
    hosts_.setRows(page.hosts);
    setTotal(page.total);
  });
}

void HostsModel::reload() {
  container().invalidate(providers::hostCountsProvider);
  ListPageModel::reload();
}

QVariantList HostsModel::counts() const {
  const auto texts = l10n::texts();
  const auto counts = container().read(providers::hostCountsProvider).data();
  const auto line = [&](const QString& label, int providers::HostCounts::*count) {
    return QVariantMap{{u"label"_s, label},
                       {u"value"_s, counts ? QString::number((*counts).*count) : u"–"_s}};
  };
  return {line(texts.hosts_totalHosts(), &providers::HostCounts::total),
          line(texts.hosts_activeHosts(), &providers::HostCounts::active),
          line(texts.hosts_pendingInvitations(), &providers::HostCounts::pending),
          line(texts.hosts_rejected(), &providers::HostCounts::rejected)};
}

// --- What the list is narrowed to ---

bool HostsModel::narrowed() const {
  return !query_.q.isEmpty() || !query_.status.isEmpty() || !query_.from.isEmpty();
}

QVariantList HostsModel::statuses() {
  const auto texts = l10n::texts();
  QVariantList all{QVariantMap{{u"value"_s, QString()}, {u"text"_s, texts.commonAll()}}};
  for (const auto& state : hostStates)
    if (state.code != "ACCEPTED"_L1)
      all += QVariantMap{{u"value"_s, QString(state.code)}, {u"text"_s, (texts.*state.text)()}};
  return all;
}

void HostsModel::setStatus(const QString& status) {
  query_.status = status;
  askFromTheFirst();
}

DateRange HostsModel::range() const {
  return {QDate::fromString(query_.from, Qt::ISODate), QDate::fromString(query_.to, Qt::ISODate)};
}

void HostsModel::setRange(const DateRange& range) {
  query_.from = range.start.toString(Qt::ISODate);
  query_.to = range.end.toString(Qt::ISODate);
  askFromTheFirst();
}

void HostsModel::find(const QString& email) {
  query_.q = email.trimmed();
  askFromTheFirst();
}

void HostsModel::clearFilters() {
  query_ = {};
  askFromTheFirst();
}

// --- What is done with a host ---

const Host* HostsModel::at(const QString& key) const {
  for (const auto& host : hosts_.rows())
    if (host.key() == key) return &host;
  return nullptr;
}

void HostsModel::remove(const QString& key) {
  const auto* host = at(key);
  if (!host) return;
  const auto texts = l10n::texts();
  act({.call = [admin = container().read(data::adminRepositoryProvider),
                user = host->userId] { return deleteHost(admin, user); },
       .done = texts.hosts_deletedFor(host->email),
       .title = texts.hosts_deleteTitle(),
       .body = texts.hosts_deleteBody(host->email, graceDays_),
       .confirm = texts.hosts_deleteHost()});
}

void HostsModel::resend(const QString& key) {
  const auto* host = at(key);
  if (!host) return;
  act({.call = [admin = container().read(data::adminRepositoryProvider),
                invitation = host->invitationId] { return admin->reinvite(invitation); },
       .done = l10n::texts().hosts_resentTo(host->email)});
}

void HostsModel::revoke(const QString& key) {
  const auto* host = at(key);
  if (!host) return;
  const auto texts = l10n::texts();
  act({.call = [admin = container().read(data::adminRepositoryProvider),
                invitation = host->invitationId] { return admin->revokeInvitation(invitation); },
       .done = texts.hosts_revokedFor(host->email),
       .title = texts.hosts_revokeTitle(),
       .body = texts.hosts_revokeBody(host->email),
       .confirm = texts.hosts_revoke()});
}

}  // namespace ui
