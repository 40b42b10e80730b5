#include "providers/room/effective_host.h"

#include <QRegularExpression>

#include "providers/room/room_notifier.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

bool namesCoHost(const QString& metadata) {
  static const QRegularExpression role(uR"("role"\s*:\s*"cohost")"_s);
  return metadata.contains(role);
}

bool isEffectiveHost(kit::Ref ref) {
  const auto room = ref.watch(roomNotifierProvider);
  const auto coHosts = ref.watch(coHostProvider);
  const auto* token = room.token();
  if (!token) return false;
  const auto* self = room.localParticipant();
  return token->host || coHosts.contains(token->participantId.value_or(QString())) ||
         (self && namesCoHost(self->metadata));
}

}  // namespace

const kit::Provider<bool> effectiveHostProvider{"effectiveHost", isEffectiveHost,
                                                kit::Keep::whileUsed};

}  // namespace providers
