#include "providers/room_session/own_meeting.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/missed_end.h"
#include "providers/room_session/outage_times.h"
#include "providers/room_session/room_entry.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto longestQuestion = 2s;
constexpr auto lastQuestion = 10s;  // before he is sent away
constexpr auto betweenQuestions = 1s;
// So long the media client may take to notice that it is cut off, also after a sleep.
constexpr auto longestNotice = 10s;

}  // namespace

OwnMeeting::OwnMeeting(kit::Ref ref, std::function<void()> end)
    : ref_(std::move(ref)), clock_(ref_.read(kit::clockProvider)), end_(std::move(end)) {}

void OwnMeeting::choose(const QString& meetingId) {
  isInside_ = false;
  meetingId_ = meetingId;
  heard_ = clock_->steadyNow();
  doubted_ = {};
  leads_ = false;
  token_.reset();
  ref_.set(ownSessionProvider(meetingId_), std::nullopt);
}

void OwnMeeting::enter() {
  isInside_ = true;
  heard_ = clock_->steadyNow();
  doubted_ = {};
}

void OwnMeeting::stay(bool isCertain) {
  const auto now = clock_->steadyNow();
  if (!isCertain) doubted_ = now;
  if (now - doubted_ >= longestNotice) heard_ = now;
  leads_ = ref_.read(effectiveHostProvider);
}

// Whom the media server has not lost is in the meeting that is on, whatever the chat tells.
bool OwnMeeting::mayHaveEnded() const {
  if (!isInside_) return false;
  return !ref_.read(roomNotifierProvider).isConnected() || silence() >= shortAbsence;
}

void OwnMeeting::hearEnd() {
  if (mayHaveEnded()) end_();
}

kit::Task<bool> OwnMeeting::hasEnded(Attempt attempt) { return hasEnded(attempt, longestQuestion); }

kit::Task<bool> OwnMeeting::hasEnded(Attempt attempt, kit::Duration longest) {
  if (!mayHaveEnded()) co_return false;
  try {
    co_return co_await kit::withTimeout(*clock_, longest, ask(attempt));
  } catch (const kit::TimedOut&) {
    co_return false;
  }
}

kit::Task<bool> OwnMeeting::hasEndedMeanwhile(Attempt attempt) {
  if (silence() >= shortAbsence) co_return co_await hasEnded(attempt);
  hasEnded(attempt).detach();
  co_return false;
}

kit::Task<bool> OwnMeeting::ask(Attempt attempt) {
  const auto kept = shared_from_this();
  const auto session = ref_.read(ownSessionProvider(meetingId_));
  const QString token = ref_.read(sessionChatTokenProvider);
  if (!session) co_return false;
  const auto now = clock_->steadyNow();
  const auto from = core::serverNow(*clock_) - silence() - longestNotice;
  try {
    const bool isOver = co_await providers::hasEnded(ref_, *session, meetingId_, token, from);
    if (!attempt.current()) co_return isOver;
    heard_ = now;
    if (isOver) end_();
    co_return isOver;
  } catch (const std::exception&) {
    kit::logInfo(u"[room] the service does not say which meeting is on: "_s +
                 kit::currentErrorText());
  }
  co_return false;
}

// The hour and the number of people keep newcomers out. A host's own door keeps out everybody whom
// he has sent away.
kit::Duration OwnMeeting::trustDespite(Reason refusal) const {
  using enum data::RoomEnd::Reason;
  const auto session = ref_.read(ownSessionProvider(meetingId_));
  if (!session || !session->hasBegun) return {};
  // An expired link lets nobody in, so nobody else is there by now.
  if (refusal == linkExpired) return longestReturn;
  // Whoever leads may be the only one who opens the door of the waiting room.
  const bool isOwnDoor = refusal == waitingRoom && leads_;
  const bool isForAll = refusal == notOpenNow || refusal == planLimit || refusal == full;
  return isOwnDoor || isForAll ? reconnectLimit : kit::Duration{};
}

void OwnMeeting::loseRoom(Reason why) {
  const bool isForGood = why == Reason::ended || why == Reason::removed;
  token_ = isForGood ? std::nullopt : ref_.read(services::liveKitServiceProvider)->token();
}

kit::Task<std::optional<OwnMeeting::Token>> OwnMeeting::tokenDespite(Attempt attempt,
                                                                     Reason refusal) {
  const auto kept = shared_from_this();
  const auto present = ref_.read(services::liveKitServiceProvider)->token();
  const auto newest = present ? present : token_;
  const bool isValid = newest && !endsWithin(*clock_, 0s, newest->accessToken);
  if (!isValid || trustDespite(refusal) == 0s) co_return std::nullopt;
  const auto end = clock_->monotonic() + lastQuestion;
  while (!goesOnDespite(refusal)) {
    const auto left = end - clock_->monotonic();
    if (left <= 0s) co_return std::nullopt;
    co_await hasEnded(attempt, left);
    // A service that is just being started refuses to answer at first.
    if (attempt.current() && !goesOnDespite(refusal))
      co_await kit::sleep(*clock_, betweenQuestions);
    if (!attempt.current()) co_return std::nullopt;
  }
  co_return newest;
}

}  // namespace providers
