#include "providers/rights/effective_host.h"

#include "providers/rights/own_place.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {

bool leadsMeeting(const media::Participant& participant, const QSet<QString>& coHosts) {
  if (coHosts.contains(participant.identity)) return true;
  const auto facts = kit::parseJson(participant.metadata);
  const auto role = facts ? kit::textMember(*facts, "role") : std::nullopt;
  return role == u"host"_s || role == u"cohost"_s;
}

const kit::Provider<bool> effectiveHostProvider{
    "effectiveHost",
    [](kit::Ref ref) {
      const auto place = ref.watch(ownPlaceProvider);
      const auto coHosts = ref.watch(coHostProvider);
      return place.isEntered && (place.isHost || leadsMeeting(place.self, coHosts));
    },
    kit::Keep::whileUsed};

}  // namespace providers
