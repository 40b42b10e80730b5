#include "providers/hosts/hosts.h"

#include "core/utils/server_time.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

kit::Task<HostPage> loadPage(kit::Ref ref, data::HostQuery query) {
  const auto reply = co_await ref.read(data::adminRepositoryProvider)->listHosts(query);
  HostPage page;
  if (const auto hosts = reply.find("hosts"); hosts != reply.end() && hosts->is_array())
    for (const auto& host : *hosts)
      if (host.is_object()) page.hosts += Host::fromJson(host);
  page.graceDays = int(kit::integerMember(reply, "graceDays").value_or(page.graceDays));
  page.total = int(kit::integerMember(reply, "totalElements").value_or(page.hosts.size()));
  co_return page;
}

kit::Task<HostCounts> loadCounts(kit::Ref ref) {
  const auto admin = ref.read(data::adminRepositoryProvider);
  auto listing = admin->listUsers();
  auto inviting = admin->listInvitations();
  const auto users = co_await listing;
  const auto invitations = co_await inviting;
  const auto count = [](const QList<kit::Json>& all, const QString& status) {
    return int(std::ranges::count_if(all, [&](const auto& one) {
      return kit::textMember(one, "status").value_or(QString()) == status;
    }));
  };
  co_return HostCounts{.total = int(users.size()),
                       .active = count(users, u"ACTIVE"_s),
                       .pending = count(invitations, u"PENDING"_s),
                       .rejected = count(invitations, u"REJECTED"_s)};
}

}  // namespace

Host Host::fromJson(const kit::Json& json) {
  Host host;
  host.invitationId = kit::integerMember(json, "invitationId").value_or(0);
  if (host.invitationId == 0) host.userId = kit::integerMember(json, "id").value_or(0);
  host.name = kit::textMember(json, "name").value_or(QString());
  host.email = kit::textMember(json, "email").value_or(QString());
  host.status = kit::textMember(json, "status").value_or(QString());
  if (json.contains("createdAt")) host.createdAt = core::parseServerTime(json["createdAt"]);
  return host;
}

QString Host::key() const {
  return userId != 0 ? u'u' + QString::number(userId) : u'i' + QString::number(invitationId);
}

const kit::Family<kit::AsyncProvider<HostPage>, data::HostQuery> hostPageProvider{
    "hostPage", loadPage, kit::Keep::whileUsed};
const kit::AsyncProvider<HostCounts> hostCountsProvider{"hostCounts", loadCounts,
                                                        kit::Keep::whileUsed};

}  // namespace providers
