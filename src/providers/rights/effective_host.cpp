#include "providers/rights/effective_host.h"

#include "providers/rights/own_place.h"
#include "providers/rights/person_facts.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {

bool leadsMeeting(const media::Participant& participant, const QSet<QString>& coHosts) {
  return coHosts.contains(participant.identity) || hasRole(participant, u"host"_s) ||
         hasRole(participant, u"cohost"_s);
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
