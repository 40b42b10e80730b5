#include "providers/room_session/room_notifier.h"

#include "data/failure.h"
#include "data/repositories/meeting_repository.h"
#include "kit/redact.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/local_media_control.h"
#include "providers/joining/room_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/rights.h"
#include "providers/room_session/absence.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/guest_token.h"
#include "providers/room_session/outage_times.h"
#include "providers/room_session/own_meeting.h"
#include "providers/room_session/room_news.h"
#include "services/media/token_ahead.h"
#include "services/realtime/address_monitor.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

using Reason = data::RoomEnd::Reason;

RoomState RoomNotifier::build() {
  service_ = ref().read(services::liveKitServiceProvider);
  companions_ = ref().read(roomCompanionsProvider);
  news_ = ref().read(roomNewsProvider);
  meeting_ = std::make_shared<OwnMeeting>(
      ref(), [this] { endWith({.reason = Reason::ended, .wasInside = true}); });
  absence_ = std::make_shared<Absence>(ref());
  guestToken_ = std::make_shared<GuestTokenRenewal>(ref());
  ref().listen(services::addressMonitorProvider, [this](const auto*, int) {
    if (state().isLive()) state().room()->reconnect();
  });
  ref().onDispose([this] {
    letGo();
    service_->disconnect().detach();
    news_->tell(RoomState::disconnected());
    news_->tellLeave();
  });
  return RoomState::disconnected();
}

// --- Joining ---

kit::Task<> RoomNotifier::connect(QString meetingId, Text participantName, Text password,
                                  bool takeover) {
  return begin(JoinRequest{std::move(meetingId), std::move(participantName), std::move(password)},
               takeover);
}

kit::Task<> RoomNotifier::reconnectToLastMeeting() {
  if (last_ && !state().isLive() && !state().isConnecting()) co_await joinAgain();
}

kit::Task<> RoomNotifier::retryJoin() { return answerAtDoor(false); }

kit::Task<> RoomNotifier::retryJoinWithTakeover() { return answerAtDoor(true); }

kit::Task<> RoomNotifier::retryJoinWithPasscode(QString passcode) {
  if (last_) last_->password = passcode;
  return answerAtDoor(false);
}

kit::Task<> RoomNotifier::answerAtDoor(bool takeover) {
  if (!last_) co_return;
  // Who was not inside yet has not been away, however long he takes.
  if (!meeting_->isInside()) absence_->end();
  co_await joinAgain(takeover);
}

kit::Task<> RoomNotifier::begin(std::optional<JoinRequest> request, bool takeover) {
  const auto kept = self();
  if (!service_->unavailableReason().isEmpty()) {
    publish(RoomState::error({.reason = Reason::noMediaLibrary}));
    co_return;
  }
  ref().set(meetingEndReasonProvider, std::nullopt);
  if (joining_) {
    kit::logDebug(u"connect() ignored — a join is already in flight"_s);
    co_return;
  }
  letGo();
  const auto attempt = joins_.current();
  joining_ = true;
  if (request) {
    last_ = std::move(request);
    meeting_->choose(last_->meetingId);
    absence_->end();
  }
  absence_->judge();
  publish(RoomState::connecting(last_->meetingId));
  news_->tellLeave();
  if (co_await meeting_->hasEndedMeanwhile(attempt) || !isCurrent(attempt)) co_return;

  std::optional<data::RoomEnd> end;
  try {
    co_await join(attempt, takeover);
  } catch (const std::exception&) {
    if (!isCurrent(attempt)) co_return;
    end = endOfJoin();
    kit::logError(u"Meeting connect failed (meeting="_s + last_->meetingId + u", "_s +
                  codeOf(end->reason) + u"): "_s + kit::redactSecrets(kit::currentErrorText()));
  }
  if (!end) co_return;
  letGo();
  service_->disconnect().detach();  // he may still have been inside when he asked
  if (meeting_->isInside()) end = seenFromInside(*end, meeting_->goesOnDespite(end->reason));
  publish(RoomState::error(*end));
}

kit::Task<> RoomNotifier::join(Attempt attempt, bool takeover) {
  // Devices take their time to open, and the service and the media server theirs to answer.
  auto entering = enter(attempt, takeover);
  companions_.joining();
  const auto room = co_await std::move(entering);
  if (!isCurrent(attempt)) co_return;
  tellPlace(false);
  events_ = room->events().listen([this](const media::RoomEvent& event) { follow(event); });
  muted_ =
      ref().subscribe(microphoneMutedProvider, [this](const bool*, bool) { refreshTrackState(); });

  co_await companions_.connected(room);
  if (!isCurrent(attempt)) co_return;
  joining_ = false;
  meeting_->enter();
  absence_->end();
  lookRegularly();
  show(room);
  if (!isCurrent(attempt)) co_return;
  tellPlace(true);
  co_await companions_.entered();
}

kit::Task<RoomNotifier::Room> RoomNotifier::enter(Attempt attempt, bool takeover) {
  const auto kept = self();
  const JoinRequest request = *last_;
  const bool returns = meeting_->isInside();
  const auto entry = co_await entryFor(ref(), request, takeover);
  if (!isCurrent(attempt)) co_return nullptr;
  auto token = ref().read(services::tokenAheadProvider)->take(request.meetingId, entry);
  // A token fetched ahead does not end the account's session on its other device.
  if (takeover) token.reset();
  if (returns && !token) {
    token = co_await tokenToReturn(attempt, entry);
    if (!token) co_return nullptr;
  }
  auto connecting = token ? service_->connectWithPrefetchedToken(*token)
                          : service_->connectToMeeting(request.meetingId, entry);
  const auto room = co_await std::move(connecting);
  if (isCurrent(attempt) && entry.guestParticipantId)
    keepGuestToken(ref(), request.meetingId, service_->token()->chatToken);
  co_return room;
}

kit::Task<std::optional<RoomNotifier::Token>> RoomNotifier::tokenToReturn(Attempt attempt,
                                                                          data::RoomEntry entry) {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  const auto repository = ref().read(data::liveKitRepositoryProvider);
  Token token;
  std::optional<data::EntryRefusal> refusal;
  try {
    token = co_await repository->generateToken(last_->meetingId, entry);
  } catch (const data::EntryRefusal& why) {
    refusal.emplace(why);
  }
  if (!isCurrent(attempt)) co_return std::nullopt;
  if (refusal) {
    const auto own = co_await meeting_->tokenDespite(attempt, refusal->end.reason);
    if (!own && isCurrent(attempt)) throw *refusal;
    co_return own;
  }
  // With what a guest had until now, the service did not say whether the meeting has ended.
  if (endsWithin(*clock, 0s, entry.chatToken)) {
    ref().set(sessionChatTokenProvider, token.chatToken.value_or(QString()));
    if (co_await missedTheEnd() || !isCurrent(attempt)) co_return std::nullopt;
  }
  co_return token;
}

kit::Task<> RoomNotifier::prewarm(QString meetingId, Text participantName, Text password) {
  const auto kept = self();
  if (!state().isDisconnected() && !state().isError()) co_return;
  const auto attempt = joins_.current();
  const auto ahead = ref().read(services::tokenAheadProvider);
  try {
    const auto entry =
        co_await entryFor(ref(), {meetingId, std::move(participantName), std::move(password)});
    if (isCurrent(attempt)) co_await ahead->fetch(meetingId, entry);
  } catch (const std::exception&) {
    kit::logDebug(u"prewarm skipped: "_s + kit::currentErrorText());
  }
}

// --- In the room ---

kit::Task<> RoomNotifier::updateDisplayName(QString name) {
  const auto kept = self();
  name = name.trimmed();
  if (name.isEmpty()) throw data::Failure(u"Display name cannot be empty"_s);
  if (!state().isLive() || !last_) throw data::Failure(u"LiveKit room is not connected"_s);
  demand(ref(), Act::rename);
  const auto repository = ref().read(data::meetingRepositoryProvider);
  const QString meetingId = last_->meetingId;
  const QString identity = state().room()->localParticipant().identity;
  const auto chatToken = state().token()->chatToken;
  co_await repository->renameParticipant(meetingId, identity, name, chatToken);
  if (last_->meetingId == meetingId) last_->participantName = name;
  if (alive() && state().isLive() && !ref().read(authNotifierProvider).isAuthenticated())
    keepGuestName(ref(), last_->meetingId, name);
}

void RoomNotifier::refreshTrackState() {
  if (!alive()) return;
  tellPlace(state().isLive());  // first: what a lost right ends belongs to the state below
  if (state().isLive()) show(state().room());
}

void RoomNotifier::show(const Room& room) {
  const bool isMuted = ref().read(microphoneMutedProvider);
  publish(RoomState::live(room, *service_->token(), isMuted, pulse_.isMissing()));
}

void RoomNotifier::tellPlace(bool isEntered) {
  if (service_->room() && last_)
    news_->tellPlace(last_->meetingId, *service_->localParticipant(), *service_->token(),
                     isEntered);
}

void RoomNotifier::follow(const media::RoomEvent& event) {
  const auto kept = self();
  if (const auto* end = std::get_if<media::event::Disconnected>(&event))
    return roomEnded(end->reason);
  const auto attempt = joins_.current();
  const bool isBack = std::holds_alternative<media::event::JoinedAnew>(event);
  const bool asks = isBack && !std::exchange(isAsking_, true);
  const bool isRegained = std::holds_alternative<media::event::Reconnected>(event);
  if (isBack || isRegained) absence_->judge();
  if (isRegained || std::holds_alternative<media::event::Reconnecting>(event))
    pulse_.begin(ref().read(kit::clockProvider)->monotonic());
  // Packets change nobody, and many come.
  if (!std::holds_alternative<media::event::DataReceived>(event)) refreshTrackState();
  if (isCurrent(attempt)) companions_.happened(event);
  if (asks && isCurrent(attempt)) kit::spawn(askToStay(), u"[room] asking whether one may stay"_s);
}

// The media client notices a cut late, and calls lost what still carries sound and pictures.
void RoomNotifier::lookRegularly() {
  const auto clock = ref().read(kit::clockProvider);
  pulse_.begin(clock->monotonic());
  guestToken_->begin();
  looks_ = clock->every(betweenLooks, [this] {
    kit::spawn(lookForLife(), u"[room] looking for life"_s);
    kit::spawn(guestToken_->renew(*last_, joins_.current()), u"[room] renewing the chat token"_s);
  });
}

kit::Task<> RoomNotifier::lookForLife() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  meeting_->stay(state().isConnected() && absence_->isShort());
  absence_->judge();  // the computer may have slept
  std::optional<media::SignsOfLife> signs;
  try {
    signs = co_await kit::withTimeout(*clock, betweenLooks / 2, state().room()->signsOfLife());
  } catch (const std::exception&) {
    kit::logDebug(u"[room] no sign of life: "_s + kit::currentErrorText());
  }
  if (!isCurrent(attempt)) co_return;
  const bool wasMissing = pulse_.isMissing();
  if (signs) pulse_.take(*signs, clock->monotonic());
  if (!pulse_.isMissing()) {
    absence_->judge();
    absence_->end();
  }
  if (pulse_.isMissing() != wasMissing) refreshTrackState();
  if (state().isReconnecting() && clock->monotonic() - pulse_.last() >= reconnectLimit)
    roomEnded(media::DisconnectReason::connectionTimeout);
}

// The media server lets everybody back in who still has a token. Who may be there, and with which
// rights, only the service knows: it may have changed while the user was away.
kit::Task<> RoomNotifier::askToStay() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  const auto entry = co_await entryFor(ref(), *last_);
  const auto limit = clock->monotonic() + reconnectLimit;
  while (isCurrent(attempt)) {
    if (co_await meeting_->hasEndedMeanwhile(attempt) || !isCurrent(attempt)) co_return;
    try {
      const auto token = co_await tokenToReturn(attempt, entry);
      if (!token) co_return;
      isAsking_ = false;
      if (service_->isAsGranted(*token)) co_return service_->room()->confirmReturn();
      kit::logInfo(u"[room] joining again, with other rights"_s);
      ref().read(services::tokenAheadProvider)->keep(last_->meetingId, entry, *token);
      letGo();  // he may still be arriving
      co_return co_await joinAgain();
    } catch (const std::exception&) {
      if (!isCurrent(attempt)) co_return;
      const auto refusal = endOfJoin();
      const auto end = seenFromInside(refusal, meeting_->goesOnDespite(refusal.reason));
      if (!comesBackByItself(end)) co_return endWith(end);
      kit::logWarning(u"[room] may one stay? "_s + kit::redactSecrets(kit::currentErrorText()));
    }
    if (clock->monotonic() >= limit) co_return roomEnded(media::DisconnectReason::joinFailure);
    co_await kit::sleep(*clock, betweenLooks);
  }
}

// --- The end ---

kit::Task<bool> RoomNotifier::missedTheEnd() { return meeting_->hasEnded(joins_.current()); }

void RoomNotifier::hearEnd() { meeting_->hearEnd(); }

void RoomNotifier::givenUp() {
  if (meeting_->isInside()) ref().read(localMediaControlProvider)->fallSilent();
}

void RoomNotifier::roomEnded(media::DisconnectReason reason) {
  kit::logWarning(u"Room disconnected involuntarily (reason=%1)"_s.arg(static_cast<int>(reason)));
  // The room is telling us this: it has to outlive the call.
  kit::postNextTurn([room = service_->room()] {});
  endWith({.reason = reasonOf(reason), .wasInside = true});
}

void RoomNotifier::endWith(data::RoomEnd end) {
  const auto kept = self();
  meeting_->loseRoom(end.reason);
  letGo();
  service_->disconnect().detach();
  publish(RoomState::error(std::move(end)));
}

kit::Task<> RoomNotifier::disconnect() {
  const auto kept = self();
  letGo();
  meeting_->leave();
  ref().read(services::tokenAheadProvider)->clear();
  publish(RoomState::disconnected());
  co_await service_->disconnect();
}

void RoomNotifier::letGo() {
  joins_.next();
  joining_ = false;
  isAsking_ = false;
  looks_.cancel();
  events_.end();
  muted_.cancel();
  companions_.ended();
}

void RoomNotifier::publish(RoomState next) {
  news_->tell(next);
  // Nobody knows when he is let in again.
  if (const auto* const end = next.end();
      end && end->wasInside && end->reason == Reason::waitingRoom)
    ref().read(localMediaControlProvider)->fallSilent();
  const bool isOver = next.isDisconnected() || next.isError();
  setState(std::move(next));
  // Later: who leaves has not lost his rights.
  if (isOver) news_->tellLeave();
}

const kit::NotifierProvider<RoomNotifier> roomNotifierProvider{"room", kit::Keep::whileUsed};

}  // namespace providers
