#include "providers/room_session/room_notifier.h"

#include "core/network/access_token.h"
#include "core/utils/server_time.h"
#include "data/failure.h"
#include "data/repositories/livekit_repository.h"
#include "data/repositories/meeting_repository.h"
#include "kit/jwt.h"
#include "kit/redact.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/local_media_control.h"
#include "providers/devices/screen_sharing.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_values.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/own_place.h"
#include "providers/rights/person_facts.h"
#include "providers/rights/rights.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/missed_end.h"
#include "providers/room_session/room_news.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "services/media/token_ahead.h"
#include "services/realtime/address_monitor.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// A media server that is frozen lets its clients try for minutes; joining anew is quicker.
constexpr auto reconnectLimit = 20s;
constexpr auto betweenLooks = 2s;
constexpr auto betweenRenewals = 30s;
constexpr auto longRefusal = 5min;  // after the token's end: from then on it is asked as seldom
// So long the program itself may take to bring somebody back.
constexpr auto longestReturn = reconnectLimit + 2 * betweenLooks + RoomReconnectController::window;

// Who comes back waits no longer to learn whether the meeting has ended, and not at all when he was
// away for a few seconds.
constexpr auto longestQuestion = 2s;
constexpr auto shortAbsence = 3 * betweenLooks;
// So long the media client may take to notice that it is cut off, also after a sleep.
constexpr auto longestNotice = 10s;

using Reason = data::RoomEnd::Reason;

Reason reasonOf(media::MediaProblem problem) {
  using enum media::MediaProblem;
  return problem == notSecure ? Reason::notSecure
         : problem == noPath  ? Reason::noMediaPath
         : problem == removed ? Reason::removed
         : problem == ended   ? Reason::ended
                              : Reason::noConnection;
}

Reason reasonOf(media::DisconnectReason goodbye) {
  if (const auto why = media::whySentAway(goodbye)) return reasonOf(*why);
  return goodbye == media::DisconnectReason::duplicateIdentity ? Reason::displaced
                                                               : Reason::connectionLost;
}

// Of the error being handled.
data::RoomEnd endOfJoin() {
  try {
    throw;
  } catch (const data::EntryRefusal& refusal) {
    return refusal.end;
  } catch (const media::MediaError& error) {
    return {.reason = reasonOf(error.problem())};
  } catch (const std::exception&) {
    return {.reason = Reason::noAnswer};
  }
}

// The service refuses a meeting that is not on: not yet, not today, or not any more. To somebody
// who was there a moment ago this is one thing, unless his own goes on.
data::RoomEnd seenFromInside(data::RoomEnd end, bool goesOn) {
  using enum Reason;
  const bool isOff =
      end.reason == notStarted || end.reason == notOpenNow || end.reason == linkExpired;
  if (isOff && !goesOn) end = {.reason = ended};
  end.wasInside = true;
  return end;
}

bool isHidden(const media::Participant& participant) {
  return participant.identity == u"system-announcer" || waitsToBeLetIn(participant);
}

std::vector<media::Participant> visibleParticipants(const media::MediaRoom& room) {
  std::vector<media::Participant> visible{room.localParticipant()};
  const bool mayReceive = room.localParticipant().permissions.canSubscribe;
  for (const auto& remote : room.remoteParticipants()) {
    if (isHidden(remote)) continue;
    visible.push_back(remote);
    // The tracks of somebody who may not receive them stay, and are black.
    if (!mayReceive)
      for (auto& one : visible.back().publications) one.track.reset();
  }
  return visible;
}

}  // namespace

RoomState RoomNotifier::build() {
  service_ = ref().read(services::liveKitServiceProvider);
  companions_ = ref().read(roomCompanionsProvider);
  news_ = ref().read(roomNewsProvider);
  ref().listen(services::addressMonitorProvider, [this](const auto*, int) {
    if (state().isLive()) state().room()->reconnect();
  });
  ref().onDispose([this] {
    letGo();
    service_->disconnect().detach();
    news_->tell(RoomState::disconnected());
    news_->tellPlace({});
  });
  return RoomState::disconnected();
}

// --- Joining ---

kit::Task<> RoomNotifier::connect(QString meetingId, Text participantName, Text password,
                                  bool takeover) {
  const bool returns = last_ && last_->meetingId == meetingId && last_->wasInside;
  ref().set(ownSessionProvider(meetingId), std::nullopt);  // he wants into the one that is on
  const auto now = ref().read(kit::clockProvider)->steadyNow();
  return begin({meetingId, std::move(participantName), std::move(password), returns, now, now},
               takeover);
}

kit::Task<> RoomNotifier::begin(LastJoin next, bool takeover) {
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
  last_ = next;
  judgeAbsence();
  publish(RoomState::connecting(next.meetingId));
  news_->tellPlace({});
  if (co_await comesTooLate() || !isCurrent(attempt)) co_return;

  std::optional<data::RoomEnd> end;
  try {
    co_await join(attempt, takeover);
  } catch (const std::exception&) {
    if (!isCurrent(attempt)) co_return;
    end = endOfJoin();
    kit::logError(u"Meeting connect failed (meeting="_s + next.meetingId + u", "_s +
                  codeOf(end->reason) + u"): "_s + kit::redactSecrets(kit::currentErrorText()));
  }
  if (!end) co_return;
  letGo();
  service_->disconnect().detach();  // he may still have been inside when he asked
  if (next.wasInside) end = seenFromInside(*end, goesOnDespite(end->reason));
  publish(RoomState::error(*end));
}

kit::Task<> RoomNotifier::join(Attempt attempt, bool takeover) {
  companionsRun_ = true;
  // Devices take their time to open, and the service and the media server theirs to answer.
  auto entering = enter(attempt, takeover);
  for (const auto& companion : companions_) companion->joining();
  const auto room = co_await std::move(entering);
  if (!isCurrent(attempt)) co_return;
  tellPlace(false);
  events_ = room->events().listen([this](const media::RoomEvent& event) { follow(event); });
  muted_ =
      ref().subscribe(microphoneMutedProvider, [this](const bool*, bool) { refreshTrackState(); });

  const auto connected = [room](RoomCompanion& companion) { return companion.connected(room); };
  co_await startCompanions(attempt, connected);
  if (!isCurrent(attempt)) co_return;
  joining_ = false;
  last_->wasInside = true;
  last_->seen = last_->heard = ref().read(kit::clockProvider)->steadyNow();
  last_->doubted = {};
  lookRegularly();
  publish(present(room));
  if (!isCurrent(attempt)) co_return;
  tellPlace(true);
  co_await startCompanions(attempt, [](RoomCompanion& companion) { return companion.entered(); });
}

kit::Task<> RoomNotifier::startCompanions(Attempt attempt, Start start) {
  for (const auto& companion : RoomCompanions(companions_)) {
    if (!isCurrent(attempt)) co_return;
    try {
      co_await start(*companion);
    } catch (const std::exception&) {
      kit::logWarning(u"A part of the meeting did not start: "_s + kit::currentErrorText());
    }
  }
}

RoomState RoomNotifier::present(const std::shared_ptr<media::MediaRoom>& room) const {
  RoomState::Live live{room, *service_->token(), visibleParticipants(*room)};
  // On or not, nobody hears a microphone that the system has muted.
  if (ref().read(microphoneMutedProvider) && !live.participants.empty())
    for (auto& own : live.participants.front().publications)
      own.muted |=
          live.participants.front().isLocal && own.source == media::TrackSource::microphone;
  // Only the media client's own word ends an outage: who is there, the server also tells those whom
  // no sound and picture reaches.
  const bool isLost = room->connectionState() != media::ConnectionState::connected;
  if (!isLost && !pulse_.isMissing()) return RoomState::connected(std::move(live));
  // Nobody knows who speaks now.
  for (auto& one : live.participants) one.isSpeaking = false;
  return RoomState::reconnecting(std::move(live));
}

kit::Task<data::RoomEntry> RoomNotifier::entryFor(LastJoin join, bool takeover) {
  const auto storage = ref().read(services::storageServiceProvider);
  const bool guest = !ref().read(authNotifierProvider).isAuthenticated();
  data::RoomEntry entry{.participantName = join.participantName,
                        .meetingPassword = join.password,
                        .takeover = takeover};
  entry.deviceId = storage->getOrCreateDeviceId();
  if (!guest) co_return entry;
  entry.guestParticipantId = storage->getOrCreateGuestParticipantId();
  entry.chatToken = co_await storage->getGuestChatToken(join.meetingId);
  co_return entry;
}

kit::Task<std::shared_ptr<media::MediaRoom>> RoomNotifier::enter(Attempt attempt, bool takeover) {
  const auto kept = self();
  const LastJoin join = *last_;
  const auto entry = co_await entryFor(join, takeover);
  if (!isCurrent(attempt)) co_return nullptr;
  auto token = ref().read(services::tokenAheadProvider)->take(join.meetingId, entry);
  // A token fetched ahead does not end the account's session on its other device.
  if (takeover) token.reset();
  if (join.wasInside && !token) {
    token = co_await tokenToReturn(attempt, entry);
    if (!token) co_return nullptr;
  }
  auto connecting = token ? service_->connectWithPrefetchedToken(*token)
                          : service_->connectToMeeting(join.meetingId, entry);
  const auto room = co_await std::move(connecting);
  if (isCurrent(attempt) && entry.guestParticipantId) keepGuestToken(join.meetingId);
  co_return room;
}

void RoomNotifier::keepGuestToken(const QString& meetingId) {
  const QString token = service_->token()->chatToken.value_or(QString());
  if (token.isEmpty()) return;
  const auto storage = ref().read(services::storageServiceProvider);
  kit::spawn(storage->saveGuestChatToken(meetingId, token), u"[room] keeping the token"_s);
}

kit::Task<> RoomNotifier::reconnectToLastMeeting() {
  if (last_ && !state().isLive() && !state().isConnecting()) co_await joinAgain();
}

kit::Task<> RoomNotifier::retryJoin() { return answerAtDoor(false); }

kit::Task<> RoomNotifier::retryJoinWithTakeover() { return answerAtDoor(true); }

kit::Task<> RoomNotifier::joinAgain(bool takeover) { return begin(*last_, takeover); }

kit::Task<> RoomNotifier::retryJoinWithPasscode(QString passcode) {
  if (last_) last_->password = passcode;
  return answerAtDoor(false);
}

// Who was not inside yet has not been away, however long he takes.
kit::Task<> RoomNotifier::answerAtDoor(bool takeover) {
  if (!last_) co_return;
  if (!last_->wasInside) last_->seen = ref().read(kit::clockProvider)->steadyNow();
  // The host has let him into the meeting that is on.
  if (state().end() && state().end()->reason == Reason::waitingRoom)
    ref().set(ownSessionProvider(last_->meetingId), std::nullopt);
  co_await joinAgain(takeover);
}

bool RoomNotifier::mayHaveMissedTheEnd() const {
  if (!last_ || !last_->wasInside) return false;
  const auto now = ref().read(kit::clockProvider)->steadyNow();
  return !state().isConnected() || now - last_->heard >= shortAbsence;
}

kit::Task<bool> RoomNotifier::missedTheEnd() {
  if (!mayHaveMissedTheEnd()) co_return false;
  const auto clock = ref().read(kit::clockProvider);
  try {
    co_return co_await kit::withTimeout(*clock, longestQuestion, askForEnd());
  } catch (const kit::TimedOut&) {
    co_return false;
  }
}

kit::Task<bool> RoomNotifier::comesTooLate() {
  const auto now = ref().read(kit::clockProvider)->steadyNow();
  if (now - last_->heard >= shortAbsence) co_return co_await missedTheEnd();
  missedTheEnd().detach();
  co_return false;
}

kit::Task<bool> RoomNotifier::askForEnd() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  const QString meetingId = last_->meetingId;
  const auto session = ref().read(ownSessionProvider(meetingId));
  const QString token = ref().read(sessionChatTokenProvider);
  if (!session) co_return false;
  const auto now = clock->steadyNow();
  const auto from = core::serverNow(*clock) - (now - last_->heard) - longestNotice;
  try {
    const bool isOver = co_await hasEnded(ref(), *session, meetingId, token, from);
    if (!isCurrent(attempt)) co_return isOver;
    last_->heard = now;
    if (isOver) endWith({.reason = Reason::ended, .wasInside = true});
    co_return isOver;
  } catch (const std::exception&) {
    kit::logInfo(u"[room] the service does not say which meeting is on: "_s +
                 kit::currentErrorText());
  }
  co_return false;
}

// The hour and the number of people keep newcomers out. A host's own door keeps out everybody whom
// he has sent away.
bool RoomNotifier::goesOnDespite(Reason refusal) const {
  using enum Reason;
  const auto session = ref().read(ownSessionProvider(last_->meetingId));
  if (!session || !session->hasBegun) return false;
  const auto unheard = ref().read(kit::clockProvider)->steadyNow() - last_->heard;
  // An expired link lets nobody in, so nobody else is there by now.
  if (refusal == linkExpired) return unheard < longestReturn;
  // Whoever leads may be the only one who opens the door of the waiting room.
  const bool isOwnDoor = refusal == waitingRoom && last_->hasLed;
  return (isOwnDoor || refusal == notOpenNow || refusal == planLimit || refusal == full) &&
         unheard < reconnectLimit;
}

void RoomNotifier::hearEnd() {
  if (mayHaveMissedTheEnd()) endWith({.reason = Reason::ended, .wasInside = true});
}

void RoomNotifier::givenUp() {
  if (last_ && last_->wasInside) ref().read(localMediaControlProvider)->fallSilent();
}

kit::Task<> RoomNotifier::prewarm(QString meetingId, Text participantName, Text password) {
  const auto kept = self();
  if (!state().isDisconnected() && !state().isError()) co_return;
  const auto attempt = joins_.current();
  const auto ahead = ref().read(services::tokenAheadProvider);
  const LastJoin likely{meetingId, std::move(participantName), std::move(password)};
  try {
    const auto entry = co_await entryFor(likely, false);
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
    keepGuestName(name);
}

// A guest is called so also when he comes back, here and to other meetings.
void RoomNotifier::keepGuestName(const QString& name) {
  const auto entered = joinValuesProvider(last_->meetingId);
  auto values = ref().read(entered);
  values.guestName = name;
  ref().set(entered, values);
  ref().read(services::storageServiceProvider)->renameGuest(name);
}

void RoomNotifier::refreshTrackState() {
  if (!alive()) return;
  tellPlace(state().isLive());  // first: what a lost right ends belongs to the state below
  if (state().isLive()) publish(present(state().room()));
}

// The devices come into the room before the user does, and by the same rules.
void RoomNotifier::tellPlace(bool isEntered) {
  const auto* const me = service_->localParticipant();
  const auto& token = service_->token();
  if (!me || !token || !last_) return;
  // What the service has left out, the media room knows.
  const auto told = [](const std::optional<QString>& id, const QString& otherwise) {
    return id.value_or(QString()).isEmpty() ? otherwise : *id;
  };
  news_->tellPlace({.meetingId = last_->meetingId,
                    .isEntered = isEntered,
                    .isHost = token->host,
                    .canonicalId = told(token->chatParticipantId, chatIdOf(*me)),
                    .self = {.identity = told(token->participantId, me->identity),
                             .metadata = me->metadata,
                             .permissions = me->permissions}});
}

void RoomNotifier::follow(const media::RoomEvent& event) {
  const auto kept = self();
  if (const auto* end = std::get_if<media::event::Disconnected>(&event))
    return roomEnded(end->reason);
  const auto attempt = joins_.current();
  const bool isBack = std::holds_alternative<media::event::JoinedAnew>(event);
  const bool asks = isBack && !std::exchange(isAsking_, true);
  const bool isRegained = std::holds_alternative<media::event::Reconnected>(event);
  if (isBack || isRegained) judgeAbsence();
  if (isRegained || std::holds_alternative<media::event::Reconnecting>(event))
    pulse_.begin(ref().read(kit::clockProvider)->monotonic());
  // Packets change nobody, and many come.
  if (!std::holds_alternative<media::event::DataReceived>(event)) refreshTrackState();
  for (const auto& companion : RoomCompanions(companions_))
    if (isCurrent(attempt)) companion->happened(event);
  if (asks && isCurrent(attempt)) kit::spawn(askToStay(), u"[room] asking whether one may stay"_s);
}

// The media client notices a cut late, and calls lost what still carries sound and pictures.
void RoomNotifier::lookRegularly() {
  const auto clock = ref().read(kit::clockProvider);
  pulse_.begin(clock->monotonic());
  renewsFrom_ = {};
  looks_ = clock->every(betweenLooks, [this] {
    kit::spawn(lookForLife(), u"[room] looking for life"_s);
    kit::spawn(renewChatToken(), u"[room] renewing the chat token"_s);
  });
}

bool RoomNotifier::endsWithin(kit::Duration time, const std::optional<QString>& chatToken) const {
  const auto now = core::serverNow(*ref().read(kit::clockProvider));
  const auto claims = kit::jwtClaims(chatToken.value_or(QString()));
  return claims && kit::member(*claims, "exp") && core::isJwtExpired(*chatToken, now, time);
}

// What lets a guest speak to the service ends after hours, and the media room goes on without it.
kit::Task<> RoomNotifier::renewChatToken() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  const QString old = state().chatToken().value_or(QString());
  if (clock->monotonic() < renewsFrom_ || !endsWithin(betweenRenewals, old)) co_return;
  renewsFrom_ = kit::Duration::max();
  const LastJoin join = *last_;
  const auto entry = co_await entryFor(join, false);
  if (!isCurrent(attempt) || !entry.guestParticipantId) co_return;
  const auto repository = ref().read(data::liveKitRepositoryProvider);
  QString renewed;
  try {
    const auto token = co_await repository->generateToken(join.meetingId, entry);
    renewed = token.chatToken.value_or(QString());
    if (renewed.isEmpty() || endsWithin(betweenRenewals, renewed))
      throw data::EntryRefusal({.reason = Reason::refused}, u"There is no new one"_s);
  } catch (const data::EntryRefusal& refusal) {
    // A passcode may have changed, and wrong ones are counted. All else may soon be over.
    const auto why = refusal.end.reason;
    const bool isLong = why != Reason::noAnswer && endsWithin(-longRefusal, old);
    if (isCurrent(attempt) && why != Reason::passcodeNeeded && why != Reason::lockedOut)
      renewsFrom_ = clock->monotonic() + (isLong ? longRefusal : betweenRenewals);
    throw;
  }
  if (!isCurrent(attempt)) co_return;
  renewsFrom_ = {};
  service_->renewChatToken(renewed);
  keepGuestToken(join.meetingId);
  refreshTrackState();
  co_await openMeetingChannel(ref(), join.meetingId);
}

kit::Task<> RoomNotifier::lookForLife() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  const auto now = clock->steadyNow();
  if (!state().isConnected() || now - last_->seen >= shortAbsence) last_->doubted = now;
  if (now - last_->doubted >= longestNotice) last_->heard = now;
  judgeAbsence();  // the computer may have slept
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
    judgeAbsence();
    last_->seen = clock->steadyNow();
    last_->hasLed = ref().read(effectiveHostProvider);
  }
  if (pulse_.isMissing() != wasMissing) refreshTrackState();
  if (state().isReconnecting() && clock->monotonic() - pulse_.last() >= reconnectLimit)
    roomEnded(media::DisconnectReason::connectionTimeout);
}

// Who comes back after a while does not expect to be seen and heard at once.
void RoomNotifier::judgeAbsence() {
  const auto control = ref().read(localMediaControlProvider);
  const auto now = ref().read(kit::clockProvider)->steadyNow();
  if (std::min(now - last_->seen, now - control->lastPress()) <= longestReturn) return;
  control->fallSilent();
  ref().read(screenSharingProvider)->endAfterAbsence();
  last_->seen = now;  // what he turns on from here on is his wish
}

kit::Task<std::optional<data::LiveKitTokenResponse>> RoomNotifier::tokenToReturn(
    Attempt attempt, data::RoomEntry entry) {
  const auto kept = self();
  const auto repository = ref().read(data::liveKitRepositoryProvider);
  data::LiveKitTokenResponse token;
  try {
    token = co_await repository->generateToken(last_->meetingId, entry);
  } catch (const data::EntryRefusal& refusal) {
    if (!isCurrent(attempt)) co_return std::nullopt;
    const auto own = service_->token() ? service_->token() : last_->token;
    if (!own || endsWithin(0s, own->accessToken) || !goesOnDespite(refusal.end.reason)) throw;
    co_return own;
  }
  if (!isCurrent(attempt)) co_return std::nullopt;
  // With what a guest had until now, the service did not say whether the meeting has ended.
  if (endsWithin(0s, entry.chatToken)) {
    ref().set(sessionChatTokenProvider, token.chatToken.value_or(QString()));
    if (co_await missedTheEnd() || !isCurrent(attempt)) co_return std::nullopt;
  }
  co_return token;
}

// The media server lets everybody back in who still has a token. Who may be there, and with which
// rights, only the service knows: it may have changed while the user was away.
kit::Task<> RoomNotifier::askToStay() {
  const auto kept = self();
  const auto attempt = joins_.current();
  const auto clock = ref().read(kit::clockProvider);
  const auto entry = co_await entryFor(*last_, false);
  const auto limit = clock->monotonic() + reconnectLimit;
  while (isCurrent(attempt)) {
    if (co_await comesTooLate() || !isCurrent(attempt)) co_return;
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
      const auto end = seenFromInside(refusal, goesOnDespite(refusal.reason));
      if (!comesBackByItself(end)) co_return endWith(end);
      kit::logWarning(u"[room] may one stay? "_s + kit::redactSecrets(kit::currentErrorText()));
    }
    if (clock->monotonic() >= limit) co_return roomEnded(media::DisconnectReason::joinFailure);
    co_await kit::sleep(*clock, betweenLooks);
  }
}

void RoomNotifier::roomEnded(media::DisconnectReason reason) {
  kit::logWarning(u"Room disconnected involuntarily (reason=%1)"_s.arg(static_cast<int>(reason)));
  // The room is telling us this: it has to outlive the call.
  kit::postNextTurn([room = service_->room()] {});
  endWith({.reason = reasonOf(reason), .wasInside = true});
}

void RoomNotifier::endWith(data::RoomEnd end) {
  const bool isForGood = end.reason == Reason::ended || end.reason == Reason::removed;
  last_->token = isForGood ? std::nullopt : service_->token();
  letGo();
  service_->disconnect().detach();
  publish(RoomState::error(std::move(end)));
}

// --- Leaving ---

kit::Task<> RoomNotifier::disconnect() {
  const auto kept = self();
  letGo();
  if (last_) last_->wasInside = false;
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
  if (!std::exchange(companionsRun_, false)) return;
  for (const auto& companion : RoomCompanions(companions_)) {
    try {
      companion->ended();
    } catch (const std::exception&) {
      kit::logWarning(u"A part of the meeting did not end well: "_s + kit::currentErrorText());
    }
  }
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
  if (isOver) news_->tellPlace({});
}

const kit::NotifierProvider<RoomNotifier> roomNotifierProvider{"room", kit::Keep::whileUsed};

}  // namespace providers
