#include "providers/recording/record_control.h"

#include <algorithm>

#include "core/errors/api_exception.h"
#include "core/errors/error_texts.h"
#include "data/failure.h"
#include "l10n/localization.h"
#include "providers/account/plan_limits.h"
#include "providers/meetings/meeting_details.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/recording_transition.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using enum RecordingLocation;

std::optional<RecordingLocation> hostLocation(const RecordInputs& inputs) {
  const auto allows = [&](RecordingLocation location) {
    return location == cloud ? inputs.cloudAllowed : inputs.localAllowed;
  };
  for (const auto location : {inputs.preferred, cloud, local})
    if (allows(location)) return location;
  return std::nullopt;
}

// What runs is stopped where it was started, whatever has become of roles and choices since.
std::optional<RecordingLocation> runningRecording(kit::Ref ref) {
  if (ref.watch(localRecordingControllerProvider) != LocalRecordingStatus::idle) return local;
  if (ref.watch(recordingUiActiveProvider) && ref.watch(effectiveHostProvider)) return cloud;
  return std::nullopt;
}

RecordControl recordControl(kit::Ref ref, const QString& meetingId) {
  const auto room = ref.watch(roomNotifierProvider);
  const auto running = runningRecording(ref);
  if (room.isLive() && running) return RecordControl::to(*running);
  const auto meeting = meetingOf(ref.watch(meetingDetailsNotifierProvider(meetingId)));
  const auto localRoom = ref.watch(localRecordingRoomProvider);
  return resolveRecordControl({
      .roomLive = room.isLive(),
      .actsAsHost = ref.watch(effectiveHostProvider),
      .cloudAllowed = ref.watch(canRecordProvider),
      .localAllowed = ref.watch(planAllowsLocalRecordingProvider),
      .preferred = meeting ? recordingLocationFrom(meeting->recordingLocation) : cloud,
      .meetingStarted = meeting && meeting->status == data::MeetingStatus::started,
      .localStateSeeded = localRoom.seeded,
      .granted = localRoom.permitted.contains(ref.watch(ownPlaceProvider).canonicalId),
  });
}

bool startsByItself(kit::Ref ref, const QString& meetingId) {
  const auto meeting = meetingOf(ref.watch(meetingDetailsNotifierProvider(meetingId)));
  const bool actsAsHost = ref.watch(effectiveHostProvider);
  const auto control = ref.watch(recordControlProvider(meetingId));
  return meeting && meeting->autoRecord && meeting->status == data::MeetingStatus::started &&
         actsAsHost && control == RecordControl::to(local);
}

// Empty when the error says nothing that people could use.
QString wordsOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const data::Failure& failure) {
    return failure.text();
  } catch (const core::ApiException& refusal) {
    return refusal.statusCode ? refusal.message() : QString();
  } catch (...) {
    return {};
  }
}

}  // namespace

RecordingLocation recordingLocationFrom(const QString& word) {
  return word.toUpper() == u"LOCAL" ? local : cloud;
}

RecordControl resolveRecordControl(const RecordInputs& inputs) {
  if (!inputs.roomLive) return RecordControl::none();
  const auto location = inputs.actsAsHost ? hostLocation(inputs)
                                          : (inputs.granted ? std::optional(local) : std::nullopt);
  const bool ready = location == cloud ? inputs.meetingStarted : inputs.localStateSeeded;
  return location && ready ? RecordControl::to(*location) : RecordControl::none();
}

const kit::Family<kit::Provider<RecordControl>, QString> recordControlProvider{
    "recordControl", recordControl, kit::Keep::whileUsed};
const kit::Family<kit::Provider<bool>, QString> autoStartLocalRecordingProvider{
    "autoStartLocalRecording", startsByItself, kit::Keep::whileUsed};

QString recordingErrorText(const std::exception_ptr& error) {
  QString text = wordsOf(error);
  if (const auto at = text.indexOf(u"Exception: "); at >= 0) text.remove(at, 11);
  text = text.trimmed();
  constexpr QStringView unhelpful[] = {u"An unexpected error occurred",
                                       u"Failed to start recording", u"Failed to stop recording",
                                       u"Server error"};
  const bool generic = text.isEmpty() || std::ranges::any_of(unhelpful, [&](QStringView start) {
                         return text.startsWith(start);
                       });
  return generic ? l10n::texts().room_recordingActionFailed()
                 : core::apiErrorText(l10n::texts(), error).trimmed();
}

}  // namespace providers
