#include "providers/joining/waiting_room.h"

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"
#include "core/session_flags.h"
#include "kit/state/basics.h"
#include "providers/account/auth_notifier.h"
#include "providers/joining/join_values.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration betweenLooks = 5s;
constexpr int looksPerRecord = 3;              // of the meeting, which tells of a new session
constexpr kit::Duration longestSilence = 12s;  // more than two looks
constexpr kit::Duration longestNap = 1min;

// Two of these are as far apart as the computer has slept between them.
kit::Instant sleepMark(const kit::Clock& clock) { return clock.steadyNow() - clock.monotonic(); }

// For whom the media room has turned back so often, although he might come in.
kit::Duration patienceAfter(int turnedBack) {
  return turnedBack == 0 ? kit::Duration{} : betweenLooks * (1 << std::min(turnedBack - 1, 4));
}

}  // namespace

using Kind = WaitingRoomState::Kind;

WaitingRoomState WaitingRoomNotifier::build() {
  repository_ = ref().read(data::meetingRepositoryProvider);
  ref().onDispose([this] { leaveQueue(); });
  ref().listen(core::signInEndsProvider, [this](const auto*, const auto&) { leaveQueue(); });
  ref().listen(webSocketNotifierProvider, [this](const WebSocketState* before, const auto& now) {
    // A service that was started anew knows nobody who waits.
    if (before && before->isConnected() && !now.isConnected()) isOnList_ = false;
  });
  return {};
}

kit::Task<> WaitingRoomNotifier::requestJoin(QString meetingId) {
  const auto kept = self();
  meetingId == meetingId_ ? stop() : leaveQueue();
  const auto request = requests_.current();
  meetingId_ = meetingId;
  guestId_.reset();
  begunAt_.reset();
  looks_ = 0;
  ref().set(waitingHostCanStartProvider, false);

  const auto user = ref().read(authNotifierProvider).user();
  const auto entered = ref().read(joinValuesProvider(meetingId));
  const QString userName = user ? user->fullName() : entered.guestName.value_or(u"Guest"_s);
  const auto clock = ref().read(kit::clockProvider);
  believedFrom_ = clock->monotonic() + patienceAfter(entered.turnedBack);
  cameAt_ = sleepMark(*clock);
  setState({Kind::waiting, meetingId, userName, clock->now()});
  heard();

  QString key;
  if (user) {
    key = u"u:"_s + user->id;
  } else {
    const auto storage = ref().read(services::storageServiceProvider);
    const QString guestId = storage->getOrCreateGuestParticipantId();
    guestId_ = guestId;
    key = u"g:"_s + guestId;
  }
  kit::logInfo(u"[wr-diag] GUEST request uuid=%1 key=%2"_s.arg(meetingId, key));
  listen(key, userName);
  co_await ask(userName);
  if (!isCurrent(request)) co_return;
  poll_ = clock->every(betweenLooks, [this] { checkReadiness().detach(); });
  co_await checkReadiness();
  // Whoever has lost his line may have counted as inside until now, and so not be on the list.
  if (isCurrent(request)) isOnList_ = false;
}

void WaitingRoomNotifier::listen(const QString& participantKey, const QString& userName) {
  const auto channel = ref().holder(webSocketNotifierProvider);
  queued_ = true;
  queue_ = channel->subscribe(u"/queue/participant/"_s + participantKey,
                              [this](const services::StompFrame& frame) { onFrame(frame); });
  channel
      ->connect({.meetingId = meetingId_, .guestName = userName, .participantId = participantKey})
      .detach();
}

kit::Task<> WaitingRoomNotifier::ask(QString userName) {
  const auto kept = self();
  const auto request = requests_.current();
  const auto knock = [repository = repository_, meeting = meetingId_, guest = guestId_, userName] {
    return repository->requestWaitingRoomEntry(meeting, userName, guest);
  };
  isOnList_ = true;
  try {
    const QString status = co_await door_.run(knock);
    if (!isCurrent(request)) co_return;
    // Perhaps to the last session only: before the next one he has to wait.
    if (status == u"ADMITTED") isOnList_ = false;
    heard();
  } catch (const std::exception&) {
    if (isCurrent(request)) isOnList_ = false;
    kit::logInfo(u"[wr-diag] GUEST request ERROR: "_s + kit::currentErrorText());
  }
}

kit::Task<> WaitingRoomNotifier::checkReadiness(bool hasNews) {
  const auto kept = self();
  const auto request = requests_.current();
  const auto meetingId = meetingId_;
  const auto guestId = guestId_;
  try {
    const auto answer = co_await repository_->getJoinReadiness(meetingId, guestId);
    if (isCurrent(request)) applyReadiness(answer, hasNews);
  } catch (const std::exception& error) {
    kit::logInfo(u"[wr-diag] GUEST poll ERROR: "_s + kit::currentErrorText());
    const auto* const refusal = core::causeOf<core::ApiException>(error);
    if (isCurrent(request) && refusal && refusal->statusCode == 404) learnWhy(false).detach();
  }
}

// Nobody lets in a person who is not on the list, which ends with its session: a host may begin the
// next one between two looks. Asked more than once in a session, a service may put him last, or
// back on the list of a host who has refused him. He asks when the record is there, so that he
// learns of any session that begins later.
kit::Task<> WaitingRoomNotifier::stayOnList() {
  const auto kept = self();
  const auto request = requests_.current();
  const bool wasOnList = std::exchange(isOnList_, true);
  if (wasOnList && ++looks_ % looksPerRecord != 0) co_return;
  std::optional<kit::Instant> start;
  try {
    const auto meeting = co_await repository_->validateJoinToken(meetingId_);
    start = meeting.sessionStartedAt ? meeting.sessionStartedAt : meeting.actualStartTime;
  } catch (const std::exception&) {
    kit::logInfo(u"[wr-diag] GUEST session ERROR: "_s + kit::currentErrorText());
  }
  if (!isCurrent(request) || !state().isWaiting()) co_return;
  const bool isNext = start && (!begunAt_ || start->isAfter(*begunAt_));
  if (isNext) begunAt_ = start;
  if (isNext || !wasOnList) co_await ask(state().userName);
}

// What has ended may be only the hour of its link, while the host is still there. What is not found
// he may have deleted, or the service is just being started anew.
kit::Task<> WaitingRoomNotifier::learnWhy(bool hasEnded) {
  const auto kept = self();
  const auto request = requests_.current();
  const auto reason = co_await repository_->checkJoinability(meetingId_);
  if (!isCurrent(request) || state().isAdmitted()) co_return;
  if (reason == u"LINK_EXPIRED") co_return turnAway(u"expired"_s);
  if (reason == u"CANCELLED" || reason == u"NOT_FOUND") {
    ref().set(waitingHostCanStartProvider, false);
    co_return turnAway(u"cancelled"_s);
  }
  if (hasEnded) turnAway(u"ended"_s);
}

// The service is there, or was just asked for the first time.
void WaitingRoomNotifier::heard() {
  const auto show = [this](bool isUnanswered) {
    auto waiting = state();
    waiting.isUnanswered = isUnanswered;
    if (waiting.isWaiting()) setState(waiting);
  };
  show(false);
  silence_ = ref().read(kit::clockProvider)->after(longestSilence, [show] { show(true); });
}

void WaitingRoomNotifier::applyReadiness(const data::JoinReadiness& answer, bool hasNews) {
  kit::logInfo(u"[wr-diag] GUEST poll readiness="_s + answer.readiness);
  ref().set(waitingHostCanStartProvider, answer.canStart);
  // An answer to an earlier question does not take back a decision.
  if (!state().isWaiting() && !hasNews) return;
  heard();
  const bool isReady = answer.readiness == u"READY";
  const bool isBelieved = ref().read(kit::clockProvider)->monotonic() >= believedFrom_;
  if (isReady && (isBelieved || hasNews)) {
    if (!state().isAdmitted()) judgeAbsence();
    return decide(Kind::admitted);
  }
  if (answer.readiness == u"SIGN_IN_REQUIRED") return turnAway(u"sign_in_required"_s);
  if (answer.readiness == u"ENDED") return learnWhy(true).detach();
  // A host may take back his own refusal.
  if (answer.readiness == u"DENIED") return decide(Kind::denied);
  auto waiting = state();
  if (!waiting.isWaiting()) return;
  waiting.isNotStarted = isReady || answer.readiness == u"NOT_STARTED";
  setState(waiting);
  // A list may end with its session, and nobody has decided about him before the next one.
  if (answer.readiness == u"NOT_STARTED") isOnList_ = false;
  // Before the meeting there is nobody who could let him in.
  if (!waiting.isNotStarted) stayOnList().detach();
}

// He may wait before other meetings, too: what was decided where, the service tells.
void WaitingRoomNotifier::onFrame(const services::StompFrame& frame) {
  const auto message = kit::parseJson(frame.body);
  const auto event = message ? kit::textMember(*message, "eventType") : std::nullopt;
  const bool isDenial = event == u"PARTICIPANT_DENIED";
  // Not every service remembers whom a host has refused.
  if (isDenial && state().isWaiting() &&
      kit::textMember(*message, "meetingUuid").value_or(meetingId_) == meetingId_)
    return decide(Kind::denied);
  if (event == u"PARTICIPANT_ADMITTED" || isDenial) checkReadiness(true).detach();
}

void WaitingRoomNotifier::decide(Kind outcome, QString reason) {
  kit::logInfo(u"[wr-diag] GUEST applyStatus="_s +
               (outcome == Kind::admitted ? u"admitted"_s : u"denied"_s));
  poll_.cancel();
  if (outcome == Kind::admitted) queued_ = false;
  setState({.kind = outcome, .meetingUuid = meetingId_, .deniedReason = std::move(reason)});
}

// Who reads it may go away, and would be seen and heard without knowing it if he were let in later.
void WaitingRoomNotifier::turnAway(QString reason) {
  leaveQueue();
  decide(Kind::denied, std::move(reason));
}

// Who waits is there, unless his computer sleeps, or he has read that he was refused: then he does
// not expect to be seen and heard as soon as he is let in.
void WaitingRoomNotifier::judgeAbsence() {
  const bool hasSlept = sleepMark(*ref().read(kit::clockProvider)) - cameAt_ > longestNap;
  if (!hasSlept && !state().isDenied()) return;
  auto wishes = ref().read(preMeetingPreferencesProvider);
  wishes.fallSilent();
  ref().set(preMeetingPreferencesProvider, wishes);
}

void WaitingRoomNotifier::leaveQueue() {
  stop();
  if (!std::exchange(queued_, false)) return;
  const auto leave = [repository = repository_, meeting = meetingId_, guest = guestId_] {
    return repository->leaveWaitingRoom(meeting, guest);
  };
  door_.run(leave).detach();
}

void WaitingRoomNotifier::stop() {
  requests_.next();
  poll_.cancel();
  silence_.cancel();
  queue_.cancel();
}

const kit::NotifierProvider<WaitingRoomNotifier> waitingRoomNotifierProvider{"waitingRoom",
                                                                             kit::Keep::whileUsed};
const kit::Cell<bool> waitingHostCanStartProvider{"waitingHostCanStart", false};

}  // namespace providers
