#include "providers/room_page/room_events.h"

#include <algorithm>
#include <cmath>

#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/joining/room_values.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/hand_raise.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/local_recording_room.h"
#include "services/realtime/ws_destinations.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using enum data::WsEventType;

namespace providers {
namespace {

// Events bring their details one level deeper; an empty object stands for none.
kit::Json detailsOf(const kit::Json& data) {
  const auto* const details = kit::member(data, "eventData");
  return details && details->is_object() ? *details : kit::Json::object();
}

std::optional<std::int64_t> lengthOf(const kit::Json& object, std::string_view key) {
  const auto* const value = kit::member(object, key);
  if (!value || !value->is_number()) return std::nullopt;
  return std::llround(std::clamp(value->get<double>(), 0.0, 1e9));
}

}  // namespace

RoomEvents::RoomEvents(RoomContext& context)
    : context_(context),
      hands_(context.values.read(kit::clockProvider), {.burst = 5, .perSecond = 1},
             {.burst = 400, .perSecond = 100}, [this](const data::WebSocketEvent& event) {
               applyHandEvent(context_.values, event, context_.meetingId);
             }) {}

void RoomEvents::subscribe() {
  const auto service = context_.values.read(services::websocketServiceProvider);
  const auto listen = [&](const QString& destination, auto take) {
    return service->subscribe(destination, [this, take, reader = service->eventHandler()](
                                               const services::StompFrame& frame) {
      const auto event = frame.body.isEmpty() ? std::nullopt : reader.parseFrame(frame);
      if (!event) return;
      try {
        (this->*take)(*event);
      } catch (const std::exception&) {
        kit::logInfo(u"[room] an event was left out: "_s + kit::currentErrorText());
      }
    });
  };
  participants_ = listen(services::WsDestinations::meetingParticipants(context_.meetingId),
                         &RoomEvents::participantEvent);
  meeting_ = listen(services::WsDestinations::meetingEvents(context_.meetingId),
                    &RoomEvents::meetingEvent);
}

void RoomEvents::askAgain() {
  askForMeeting();
  kit::spawn(askRoles(), u"[room] who helps the host"_s);
  // The meeting has outlived its announced end, so that was cancelled.
  if (end_ && ending()->secondsLeft == 0) end_.reset();
}

// What has happened is followed all the same: whoever comes back goes on with it.
void RoomEvents::tell(const QString& news) const {
  if (context_.values.read(attendingProvider)) context_.screen.showToast(news);
}

// --- The meeting ---

void RoomEvents::meetingEvent(const data::WebSocketEvent& event) {
  const auto details = event.data ? detailsOf(*event.data) : kit::Json::object();
  if (event.type == meetingExpiring) return expiring(details);
  if (event.type == meetingUpdated) return updated(details);
  if (event.type == meetingExpiryCancelled) {
    end_.reset();
    context_.screen.refresh();
  }
  // The end itself comes with the media room.
  if (event.type == meetingEnded)
    context_.values.set(meetingEndReasonProvider,
                        std::optional(meetingEndReasonFrom(
                            kit::textMember(details, "reason").value_or(QString()))));
}

void RoomEvents::expiring(const Json& details) {
  const auto minutes = lengthOf(details, "minutesRemaining").value_or(0);
  const auto seconds = lengthOf(details, "secondsRemaining").value_or(minutes * 60);
  if (seconds <= 0) return;
  expectEnd(seconds, kit::textMember(details, "reason").value_or(QString()));
  if (seconds > 60 && minutes > 0)
    tell(l10n::texts().room_meetingEndingSoon(static_cast<int>(minutes)));
}

void RoomEvents::updated(const Json& details) {
  const MediaPolicy policy{.audioOn = kit::boolMember(details, "participantAudioOn"),
                           .videoOn = kit::boolMember(details, "participantVideoOn"),
                           .screenShareOn = kit::boolMember(details, "participantScreenShareOn")};
  const auto meeting = context_.values.holder(meetingDetailsNotifierProvider(context_.meetingId));
  if (policy != MediaPolicy()) meeting->applyMediaPolicy(policy);
  askForMeeting();
  // Some services tell of a change a moment before it can be read.
  secondLook_ = context_.values.read(kit::clockProvider)->after(2s, [this] { askForMeeting(); });
}

// One question at a time, however many changes are told.
void RoomEvents::askForMeeting() {
  ++updates_;
  if (!loading_) kit::spawn(loadMeeting(), u"[room] the changed meeting"_s);
}

kit::Task<> RoomEvents::loadMeeting() {
  const auto open = context_.life();
  const auto meeting = context_.values.holder(meetingDetailsNotifierProvider(context_.meetingId));
  loading_ = true;
  while (updates_ > 0) {
    updates_ = 0;
    co_await meeting->loadMeetingDetails();
    if (!open) co_return;
  }
  loading_ = false;
}

void RoomEvents::expectEnd(std::int64_t seconds, const QString& reason) {
  const auto now = context_.values.read(kit::clockProvider)->steadyNow();
  end_ = End{now + std::chrono::seconds(seconds), reason};
  context_.screen.refresh();
}

std::optional<RoomEvents::Ending> RoomEvents::ending() const {
  if (!end_) return std::nullopt;
  const auto left = end_->at - context_.values.read(kit::clockProvider)->steadyNow();
  const auto seconds = std::chrono::ceil<std::chrono::seconds>(left).count();
  return Ending{static_cast<int>(std::max<std::int64_t>(0, seconds)), end_->reason};
}

// --- The participants ---

void RoomEvents::participantEvent(const data::WebSocketEvent& event) {
  if (!event.data) return;
  const QString identity = participantIdentity(*event.data, context_.meetingId);
  const QString name = kit::textMember(*event.data, "participantName").value_or(QString());
  switch (event.type) {
    case participantMuted:
      return muted(identity);
    case muteAllRequested:
      return muteAll();
    case handRaised:
    case handLowered:
      return hands_.take(identity, event);
    case data::WsEventType::roleChanged:
      return roleChanged(*event.data);
    case localRecordingStarted:
      return recorderStarted(identity, name);
    case localRecordingStopped:
      return recorderStopped(identity, name);
    case localRecordingPermissionChanged:
      return recordingPermission(detailsOf(*event.data));
    default:
      return;
  }
}

// What was muted, the media room does and tells itself, unless its connection is lost just now.
void RoomEvents::muted(const QString& identity) {
  if (!context_.isMe(identity) || context_.room().isConnected()) return;
  context_.values.read(localMediaControlProvider)->microphone->overrule();
  if (context_.values.read(attendingProvider)) kit::happened(context_.values, mutedByHostProvider);
}

// Never a toggle: whoever unmutes at this moment is muted too.
void RoomEvents::muteAll() {
  context_.values.read(localMediaControlProvider)->microphone->overrule();
  tell(l10n::texts().room_hostMutedAll());
}

void RoomEvents::roleChanged(const Json& data) {
  const auto change = context_.values.holder(coHostProvider)->apply(data, context_.meetingId);
  if (!change || !context_.isMe(change->identity)) return;
  context_.values.set(coHostsAreKnownProvider, true);
  tellOwnRole(change->isCoHost);
}

void RoomEvents::tellOwnRole(bool isCoHost) {
  const auto texts = l10n::texts();
  tell(isCoHost ? texts.room_youAreCoHost() : texts.room_coHostRemovedForYou());
}

kit::Task<> RoomEvents::askRoles() {
  const auto open = context_.life();
  const auto repository = context_.values.read(data::meetingRepositoryProvider);
  const auto people = co_await repository->getLiveRoster(context_.meetingId);
  if (!open) co_return;
  const auto coHosts = context_.values.holder(coHostProvider);
  // Only an event takes the role away: a service may call its roles otherwise in its list.
  for (const auto& person : people) {
    if (person.role.toUpper() != u"COHOST"_s) continue;
    const bool led = context_.values.read(effectiveHostProvider);
    coHosts->grant(person.identity);
    if (context_.isMe(person.identity) && !led) tellOwnRole(true);
  }
  context_.values.set(coHostsAreKnownProvider, true);
}

void RoomEvents::recorderStarted(const QString& identity, const QString& name) {
  if (identity.isEmpty()) return;
  context_.values.holder(localRecordingRoomProvider)->recorderStarted(identity, name);
  if (!context_.isMe(identity)) tell(l10n::texts().room_localRecordingStartedBy(name));
}

void RoomEvents::recorderStopped(const QString& identity, const QString& name) {
  if (identity.isEmpty()) return;
  context_.values.holder(localRecordingRoomProvider)->recorderStopped(identity);
  if (!context_.isMe(identity) && context_.room().isConnected())
    tell(l10n::texts().room_localRecordingStoppedBy(name));
}

void RoomEvents::recordingPermission(const Json& details) {
  const QString canonicalId = kit::textMember(details, "canonicalId").value_or(QString());
  if (canonicalId.isEmpty()) return;
  const bool permitted = kit::boolMember(details, "permitted").value_or(false);
  const auto holder = context_.values.holder(localRecordingRoomProvider);
  // It tells of a change, also where nothing was known before.
  if (!holder->state().seeded) holder->permissionChanged({canonicalId}, !permitted);
  holder->permissionChanged({canonicalId}, permitted);
}

}  // namespace providers
