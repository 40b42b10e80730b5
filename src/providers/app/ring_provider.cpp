#include "providers/app/ring_provider.h"

#include "core/constants/api_endpoints.h"
#include "core/errors/unanswered.h"
#include "core/session_flags.h"
#include "core/utils/server_time.h"
#include "data/record.h"
#include "kit/uri.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/websocket_keep_alive.h"
#include "providers/app/app_router.h"
#include "providers/choices/switches.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/waiting_room.h"
#include "providers/meetings/meetings_changed.h"
#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using core::ApiEndpoints;

namespace providers {
namespace {

using data::field;
constexpr data::Field<IncomingRing> ringFields[] = {
    field<&IncomingRing::ringId>,       field<&IncomingRing::publicJoinId>,
    field<&IncomingRing::meetingTitle>, field<&IncomingRing::callerName>,
    field<&IncomingRing::kind>,
};

// An answered call leads to its meeting by then, whatever the service is doing.
constexpr kit::Duration answerPatience = 3s;

}  // namespace

std::optional<IncomingRing> IncomingRing::tryParse(const kit::Json& message, kit::Instant now) {
  IncomingRing ring;
  try {
    ring = data::readRecord(message, ringFields);
  } catch (const data::RecordError&) {
    return std::nullopt;
  }
  if (ring.ringId.isEmpty() || ring.publicJoinId.isEmpty()) return std::nullopt;
  const auto expiry = kit::integerMember(message, "expiresAt");
  ring.expiresAt = expiry ? kit::Instant::localMillis(*expiry) : now.toLocal() + 45s;
  return ring;
}

std::optional<IncomingRing> RingNotifier::build() {
  client_ = ref().read(core::apiClientProvider);
  ringtone_ = ref().read(services::ringtoneServiceProvider);
  ref().read(notificationSettingsProvider);  // so that they are there when it rings
  const auto accountChanged = [this](const auto*, const auto&) {
    sync();
    if (callee().isEmpty()) clear();
  };
  ref().listen(authNotifierProvider, accountChanged);
  ref().listen(core::sessionRevokedProvider, accountChanged);
  ref().listen(webSocketNotifierProvider, [this](const auto*, const auto&) { sync(); });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { revalidate().detach(); }));
  // Whoever is let in while it rings is mostly called into that very meeting: he refuses nothing.
  ref().listen(roomKeepsChannelProvider, [this](const auto*, bool isInMeeting) {
    if (isInMeeting) clear();
  });
  ref().onDispose([this] {
    queue_.cancel();
    expiry_.cancel();
    ringtone_->stop();
  });
  sync();
  return std::nullopt;
}

// Whom one can call here; nobody while it is still being said that the session has ended.
QString RingNotifier::callee() const {
  const auto account = ref().read(authNotifierProvider);
  return account.user() && !ref().read(core::sessionRevokedProvider) ? account.user()->id
                                                                     : QString();
}

// One subscription for each user and each connection.
void RingNotifier::sync() {
  const QString userId = ref().read(webSocketNotifierProvider).isConnected() ? callee() : QString();
  if (userId == userId_) return;
  userId_ = userId;
  queue_.cancel();
  if (userId.isEmpty()) return;
  queue_ = ref()
               .holder(webSocketNotifierProvider)
               ->subscribe(u"/user/queue/ring"_s,
                           [this](const services::StompFrame& frame) { onFrame(frame); });
}

void RingNotifier::onFrame(const services::StompFrame& frame) {
  if (frame.body.isEmpty()) return;
  const auto message = kit::parseJson(frame.body);
  if (!message || !message->is_object()) return kit::logInfo(u"[ring] unreadable frame"_s);
  const auto event = kit::textMember(*message, "event");
  if (event == u"RING_CANCEL") {
    cancels_.next();
    return clearIf(kit::textMember(*message, "ringId").value_or(QString()));
  }
  if (event != u"RING_START") return;

  auto ring = IncomingRing::tryParse(*message, core::serverNow(*ref().read(kit::clockProvider)));
  if (!ring) return;
  if (!over_ || ring->ringId != over_->ringId) return take(std::move(*ring));
  // A new call may have the id of the last one, but it ends later. So does one that is only told
  // again, where the service does not say when it ends.
  if (ring->expiresAt - over_->expiresAt >= 2s) ringAgain(std::move(*ring)).detach();
}

void RingNotifier::take(IncomingRing ring) {
  tellMeetingsChanged(ref());  // it has begun
  if (ref().read(roomKeepsChannelProvider)) {
    turnAway(ring);
  } else if (!ref().read(notificationSettingsProvider).enabled) {
    kit::logInfo(u"[ring] not shown: notifications are off"_s);
  } else if (!state()) {
    present(std::move(ring));
  }
}

void RingNotifier::present(IncomingRing ring) {
  const auto clock = ref().read(kit::clockProvider);
  const auto left = ring.expiresAt - core::serverNow(*clock);
  setState(std::move(ring));
  expiry_ = clock->after(std::max(left, kit::Duration{0}), [this] { clear(); });
  ringtone_->start(ref().read(notificationSettingsProvider).sounds());
}

// Its user is in a meeting already.
void RingNotifier::turnAway(const IncomingRing& ring) {
  over_ = ring;
  kit::logInfo(u"[ring] busy — declining "_s + ring.ringId);
  postDecline(ring.ringId, true).detach();
}

void RingNotifier::clear() {
  expiry_.cancel();
  ringtone_->stop();
  if (state()) over_ = state();
  setState(std::nullopt);
}

void RingNotifier::clearIf(const QString& ringId) {
  if (state() && state()->ringId == ringId) clear();
}

kit::Task<bool> RingNotifier::accept(QString ringId) {
  const auto kept = self();
  if (!state() || state()->ringId != ringId) co_return false;
  const IncomingRing ring = *state();
  const int number = ++accepted_;
  answered_ = kit::Completer<>();
  const auto answered = answered_;
  clear();
  QString meeting = ring.publicJoinId;
  try {
    const auto clock = ref().read(kit::clockProvider);
    const auto reply = co_await kit::withTimeout(
        *clock, answerPatience, client_->post(ApiEndpoints::acceptRing(ring.ringId)));
    meeting = kit::textMember(reply.data, "meetingUuid").value_or(meeting);
  } catch (const std::exception&) {
    kit::logWarning(u"[ring] accept failed: "_s + kit::currentErrorText());
    // Where only the answer is lost, the caller waits in the meeting.
    if (core::isRefusal(std::current_exception())) meeting.clear();
  }
  // Of two calls he means the later one, if he can have it.
  if (!meeting.isEmpty()) followed_ = std::max(followed_, number);
  answered.complete();
  co_await answered_;
  if (!alive()) co_return false;
  // Whoever has signed out meanwhile means none.
  if (number < followed_ || callee().isEmpty()) co_return true;
  if (meeting.isEmpty()) {
    ringAgain(ring).detach();
    co_return false;
  }
  if (goesOnThere({meeting, ring.publicJoinId})) co_return true;
  ref().holder(roomReentryGuardProvider)->allowRejoin(meeting);
  leadAway(ref(), u"/room/"_s + kit::encodeSegment(meeting) + u"/preview"_s);
  co_return true;
}

// At the meeting's door already. In the preview he may have pressed "Join"; whoever waits would
// lose his place, and asks once more, as somebody who was called.
bool RingNotifier::goesOnThere(const QSet<QString>& meetingIds) {
  const auto isMeant = [&](const QString& meeting) {
    return meetingIds.intersects({meeting, ref().read(joinValuesProvider(meeting)).seriesId});
  };
  const auto place = kit::Uri::parse(ref().read(appRouterProvider)->location());
  if (place && place->pathSegments.value(2) == u"preview" && isMeant(place->pathSegments[1]))
    return true;
  const auto door = ref().read(waitingRoomNotifierProvider);
  if (door.isDenied() || !isMeant(door.meetingUuid)) return false;
  if (door.isWaiting())
    ref().holder(waitingRoomNotifierProvider)->requestJoin(door.meetingUuid).detach();
  return true;
}

kit::Task<> RingNotifier::ringAgain(IncomingRing ring) {
  const auto kept = self();
  const auto cancels = cancels_.current();
  const bool over = co_await isOver(ring.ringId);
  if (over || !cancels.current() || !alive() || callee().isEmpty()) co_return;
  if (ring.expiresAt - core::serverNow(*ref().read(kit::clockProvider)) > kit::Duration{0})
    take(std::move(ring));
}

kit::Task<> RingNotifier::decline(QString ringId) {
  clearIf(ringId);
  co_await postDecline(std::move(ringId), false);
}

kit::Task<> RingNotifier::postDecline(QString ringId, bool busy) {
  const auto kept = self();
  const QString path = ApiEndpoints::declineRing(ringId);
  const kit::Json body{{"busy", busy}};
  try {
    co_await client_->post(path, body);
  } catch (const std::exception&) {
    kit::logWarning(u"[ring] POST "_s + path + u" failed: "_s + kit::currentErrorText());
  }
}

// Unless the service says so, it is not.
kit::Task<bool> RingNotifier::isOver(QString ringId) {
  const auto kept = self();
  try {
    const auto reply = co_await client_->get(ApiEndpoints::ringById(ringId));
    co_return !kit::boolMember(reply.data, "ringing").value_or(false);
  } catch (const std::exception&) {
    kit::logWarning(u"[ring] revalidate failed: "_s + kit::currentErrorText());
    co_return false;
  }
}

kit::Task<> RingNotifier::revalidate() {
  const auto kept = self();
  if (!state()) co_return;
  const QString ringId = state()->ringId;
  const bool over = co_await isOver(ringId);
  if (!over || !alive() || !state() || state()->ringId != ringId) co_return;
  kit::logInfo(u"[ring] "_s + ringId + u" is no longer live — closing"_s);
  clear();
}

// It follows whoever is signed in, also when nobody looks.
const kit::NotifierProvider<RingNotifier> ringProvider{"ring", kit::Keep::always};

}  // namespace providers
