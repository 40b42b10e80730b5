#include "providers/rights/rights.h"

#include "l10n/localization.h"
#include "providers/account/plan_limits.h"
#include "providers/meetings/meeting_details.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/own_place.h"
#include "providers/signals/local_recording_room.h"

namespace providers {
namespace {

using media::TrackSource;

// Each rule watches only what it needs.
bool may(kit::Ref ref, Act act) {
  const auto place = ref.watch(ownPlaceProvider);
  const auto leads = [&] { return ref.watch(effectiveHostProvider); };
  // The host may send everything, whatever the media room says.
  const auto maySend = [&](TrackSource source) {
    return place.isHost || place.self.permissions.allows(source);
  };
  const auto meetingAllows = [&](bool data::MeetingModel::*rule) {
    if (place.meetingId.isEmpty()) return true;
    const auto meeting = meetingOf(ref.watch(meetingDetailsNotifierProvider(place.meetingId)));
    return !meeting || (*meeting).*rule;
  };
  switch (act) {
    case Act::speak:
      return maySend(TrackSource::microphone);
    case Act::film:
      return maySend(TrackSource::camera);
    case Act::shareScreen:
      return leads() || (maySend(TrackSource::screenShare) &&
                         meetingAllows(&data::MeetingModel::participantScreenShareOn));
    case Act::recordHere:
      return ref.watch(localRecordingRoomProvider).permitted.contains(place.canonicalId) ||
             (leads() && ref.watch(planAllowsLocalRecordingProvider));
    case Act::recordInCloud:
      return leads() && ref.watch(canRecordProvider);
    case Act::rename:
      return leads() || meetingAllows(&data::MeetingModel::allowParticipantRename);
    case Act::lead:
      return leads();
    case Act::appointCoHosts:
      return place.isEntered && place.isHost;
  }
  return false;
}

}  // namespace

Act actOf(TrackSource source) {
  return source == TrackSource::camera        ? Act::film
         : source == TrackSource::screenShare ? Act::shareScreen
                                              : Act::speak;
}

const kit::Family<kit::Provider<bool>, Act> mayProvider{"may", may, kit::Keep::whileUsed};

QString whyNot(Act act) {
  const auto texts = l10n::texts();
  switch (act) {
    case Act::speak:
      return texts.room_audioDisabledByHost();
    case Act::film:
      return texts.room_videoDisabledByHost();
    case Act::shareScreen:
      return texts.room_shareDisabledByHost();
    case Act::recordHere:
      return texts.room_yourLocalRecordingRevoked();
    case Act::rename:
      return texts.room_renamingDisabledByHost();
    case Act::recordInCloud:
    case Act::lead:
    case Act::appointCoHosts:
      return texts.room_onlyHostsMay();
  }
  return {};
}

void demand(const kit::state::Reader& values, Act act) {
  if (!values.read(mayProvider(act))) throw NotAllowed(act);
}

}  // namespace providers
