#include "providers/room_session/room_signals.h"

#include <algorithm>

#include "providers/rights/person_facts.h"
#include "providers/room_session/hand_news.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/participant_requests.h"
#include "providers/signals/reactions.h"
#include "providers/signals/recording_transition.h"
#include "services/media/livekit_service.h"

namespace providers {
namespace {

// Reactions and requests are a few words. To read more would only cost.
constexpr qsizetype longest = 1000;

template <typename Event, typename... Kinds>
constexpr bool isOneOf = (std::is_same_v<Event, Kinds> || ...);

}  // namespace

void RoomSignals::joining() {
  ref_.holder(coHostProvider)->clear();
  ref_.set(coHostsAreKnownProvider, false);
  ref_.holder(localRecordingRoomProvider)->clear();
}

void RoomSignals::ended() {
  if (ref_.alive()) ref_.holder(recordingTransitionProvider)->clear();
}

void RoomSignals::happened(const media::RoomEvent& event) {
  using namespace media::event;
  std::visit(
      [this]<typename E>(const E& what) {
        if constexpr (std::is_same_v<E, DataReceived>)
          deliver(what);
        else if constexpr (std::is_same_v<E, RecordingChanged>)
          ref_.holder(recordingTransitionProvider)->reported(what.active);
        else if constexpr (std::is_same_v<E, PermissionsChanged>)
          ref_.set(roomPermissionRevisionProvider, ref_.read(roomPermissionRevisionProvider) + 1);
        else if constexpr (isOneOf<E, ParticipantNameChanged, ParticipantMetadataChanged,
                                   TrackMuted, TrackUnmuted, TrackPublished, TrackUnpublished,
                                   TrackSubscribed, TrackUnsubscribed, LocalTrackPublished,
                                   LocalTrackUnpublished>)
          ref_.set(roomTrackRevisionProvider, ref_.read(roomTrackRevisionProvider) + 1);
      },
      event);
}

void RoomSignals::deliver(const media::event::DataReceived& packet) {
  const auto room = ref_.read(services::liveKitServiceProvider)->room();
  if (!room) return;
  const auto& people = room->remoteParticipants();
  const auto found = std::ranges::find(people, packet.identity, &media::Participant::identity);
  const auto* sender = found == people.end() ? nullptr : &*found;
  // The service speaks without an identity.
  const bool isHidden = sender ? waitsToBeLetIn(*sender) : !packet.identity.isEmpty();
  if (isHidden || packet.data.size() > longest) return;
  ref_.read(handNewsProvider)->receive(packet);
  ref_.holder(reactionsProvider)->receive(packet, sender);
  ref_.holder(participantRequestsProvider)->receive(packet, sender);
}

const kit::Provider<std::shared_ptr<RoomSignals>> roomSignalsProvider{
    "roomSignals", [](kit::Ref ref) { return std::make_shared<RoomSignals>(ref); }};
const kit::Cell<int> roomTrackRevisionProvider{"roomTrackRevision", 0, kit::Keep::always};
const kit::Cell<int> roomPermissionRevisionProvider{"roomPermissionRevision", 0, kit::Keep::always};

}  // namespace providers
