#include "providers/room_session/effective_host.h"

#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

bool isEffectiveHost(kit::Ref ref) {
  const auto room = ref.watch(roomNotifierProvider);
  const auto coHosts = ref.watch(coHostProvider);
  const auto* token = room.token();
  if (!token) return false;
  const auto* self = room.localParticipant();
  return token->host || coHosts.contains(token->participantId.value_or(QString())) ||
         (self && leadsMeeting(*self, coHosts));
}

}  // namespace

bool leadsMeeting(const media::Participant& participant, const QSet<QString>& coHosts) {
  if (coHosts.contains(participant.identity)) return true;
  const auto facts = kit::parseJson(participant.metadata);
  const auto role = facts ? kit::textMember(*facts, "role") : std::nullopt;
  return role == u"host"_s || role == u"cohost"_s;
}

const kit::Provider<bool> effectiveHostProvider{"effectiveHost", isEffectiveHost,
                                                kit::Keep::whileUsed};

}  // namespace providers
