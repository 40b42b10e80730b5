#include "providers/signals/co_hosts.h"

namespace providers {
namespace {

// Numbers count as their digits.
QString wordOf(const kit::Json& object, std::string_view key) {
  const auto* value = kit::member(object, key);
  if (!value || value->is_null()) return {};
  return value->is_string() ? value->get<QString>() : kit::toJsonText(*value);
}

QString newRole(const kit::Json& eventData) {
  const auto* details = kit::member(eventData, "eventData");
  const QString role = details ? wordOf(*details, "newRole") : QString();
  return role.isEmpty() ? wordOf(eventData, "newRole") : role;
}

}  // namespace

QString participantIdentity(const kit::Json& eventData, const QString& meetingId) {
  for (const auto* key : {"liveKitIdentity", "participantId"})
    if (const auto* value = kit::member(eventData, key); value && !value->is_null())
      return wordOf(eventData, key);
  const QString userId = wordOf(eventData, "userId");
  return userId.isEmpty() ? QString() : userId + u'-' + meetingId;
}

void CoHostNotifier::grant(const QString& identity) {
  if (!identity.isEmpty()) setState(state() + QSet{identity});
}

void CoHostNotifier::revoke(const QString& identity) { setState(state() - QSet{identity}); }

std::optional<CoHostNotifier::RoleChange> CoHostNotifier::apply(const kit::Json& eventData,
                                                                const QString& meetingId) {
  const QString identity = participantIdentity(eventData, meetingId);
  const QString role = newRole(eventData);
  if (identity.isEmpty() || role.isEmpty()) return std::nullopt;
  const bool isCoHost = role.toUpper() == u"COHOST";
  isCoHost ? grant(identity) : revoke(identity);
  return RoleChange{identity, isCoHost};
}

const kit::NotifierProvider<CoHostNotifier> coHostProvider{"coHosts", kit::Keep::always};
const kit::Cell<bool> coHostsAreKnownProvider{"coHostsAreKnown", false, kit::Keep::always};

}  // namespace providers
