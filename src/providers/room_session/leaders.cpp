#include "providers/room_session/leaders.h"

#include <algorithm>

#include "kit/state/basics.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/own_place.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"

namespace providers {
namespace {

using People = std::vector<media::Participant>;

// Those in the room without what changes with every word; none while it is not live.
const kit::Provider<std::optional<People>> peopleProvider{
    "people",
    [](kit::Ref ref) -> std::optional<People> {
      const auto room = ref.watch(roomNotifierProvider);
      if (!room.isLive()) return std::nullopt;
      People people;
      for (const auto& person : room.participants())
        people.push_back({.identity = person.identity, .metadata = person.metadata});
      return people;
    },
    kit::Keep::whileUsed};

const kit::Family<kit::Provider<bool>, QString> isLedProvider{
    "isLed",
    [](kit::Ref ref, const QString& chatId) {
      const auto people = ref.watch(peopleProvider);
      const auto coHosts = ref.watch(coHostProvider);
      const bool leads = ref.watch(effectiveHostProvider);
      if (leads || !people) return true;
      if (!chatId.isEmpty() && ref.watch(ownPlaceProvider).canonicalId == chatId) return true;
      return std::ranges::any_of(*people, [&](const auto& person) {
        return leadsMeeting(person, coHosts) || (!chatId.isEmpty() && chatIdOf(person) == chatId);
      });
    },
    kit::Keep::whileUsed};

}  // namespace

bool LeadersAreGone::build() {
  ref().onDispose([this] { patience_.cancel(); });
  if (!ref().watch(isLedProvider(chatId_)))
    patience_ = ref().read(kit::clockProvider)->after(longestAbsence, [this] { setState(true); });
  return false;
}

const kit::Family<kit::NotifierProvider<LeadersAreGone>, QString> leadersAreGoneProvider{
    "leadersAreGone", kit::Keep::whileUsed};

const kit::Provider<std::optional<bool>> leadsProvider{
    "leads",
    [](kit::Ref ref) -> std::optional<bool> {
      const bool leads = ref.watch(effectiveHostProvider);
      const bool isKnown =
          ref.watch(coHostsAreKnownProvider) && ref.watch(ownPlaceProvider).isEntered;
      if (!ref.watch(attendingProvider)) return false;
      return leads || isKnown ? std::optional(leads) : std::nullopt;
    },
    kit::Keep::whileUsed};

}  // namespace providers
