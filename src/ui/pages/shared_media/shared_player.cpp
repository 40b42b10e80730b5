#include "shared_player.h"

#include <cmath>

#include "kit/state/basics.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr double toleranceMs = 1500;
constexpr double nearMs = 300;  // a jump would cost as much as it mends
constexpr double evenMs = 750;  // players tell their place now and then
constexpr double samePace = 0.15;
constexpr kit::Duration reportEvery = 5s, followEvery = 2s, jumpPause = 1s, loadingTime = 8s;

double millis(kit::Duration time) {
  return std::chrono::duration<double, std::milli>(time).count();
}

}  // namespace

void SharedPlayer::start() {
  clock_ = container().read(kit::clockProvider);
  const auto provider = providers::sharedMediaNotifierProvider(meetingId_);
  keep(container().keep(provider));
  media_ = container().holder(provider);
  restartTimer();
  PageModel::follow(provider, [this](const auto& state) { take(state); });
}

void SharedPlayer::restartTimer() {
  timer_ = clock_->every(isController_ ? reportEvery : followEvery, [this] { goOn(); });
}

void SharedPlayer::goOn() {
  if (!isController_) return follow();
  if (leads_) {
    if (goesOnEvenly()) report();
    return;
  }
  // Where his video begins, it begins for all: he misses nothing.
  if (session_.isPlaying() && playerState_ != Playing && !failed_) play();
}

void SharedPlayer::take(const providers::SharedMediaState& state) {
  if (!state.isActive() || state.session->provider != provider_) return;
  // Whoever comes back to his video may hear of it before he is known. Only the driver's player has
  // controls.
  const bool isOtherRole = isController_ != state.isLocalController();
  const bool isAnother =
      state.session->sourceId != session_.sourceId || isOtherRole || isStartedAgain(state);
  if (isNewCourse(*state.session)) isInStep_ = false;
  if (state.session->state != session_.state) isJumping_ = false;
  session_ = *state.session;
  if (isAnother) newestMs_ = session_.anchorTsMs;
  if (isOtherRole) {
    isController_ = state.isLocalController();
    restartTimer();
  }
  if (isAnother) {
    playerState_ = NotStarted;
    positionMs_ = 0;
    hasBegun_ = isMoving_ = isJumping_ = leads_ = failed_ = isInStep_ = false;
    heardMs_.reset();
    lastSeek_ = clock_->monotonic();
    open();
  } else if (!isController_) {
    follow();
  }
  sessionChanged();
  Q_EMIT changed();
}

// Whoever drives a video hears his own reports again; a new start is newer than all of them. The
// others follow to the beginning as to any other place, unless their player has given up.
bool SharedPlayer::isStartedAgain(const providers::SharedMediaState& state) const {
  const auto& next = *state.session;
  return (state.isLocalController() || failed_) && next.isPlaying() && next.positionMs == 0 &&
         next.anchorTsMs > newestMs_;
}

// Whether it is told to do something else than to go on as it does.
bool SharedPlayer::isNewCourse(const providers::SharedMediaSession& next) const {
  const auto now = nowMs();
  const double moved =
      static_cast<double>(next.expectedPositionMs(now) - session_.expectedPositionMs(now));
  return next.state != session_.state || std::abs(moved) > (next.isPlaying() ? nearMs : 0);
}

void SharedPlayer::setMuted(bool muted) {
  if (muted == muted_) return;
  muted_ = muted;
  if (media_) applyMuted();
  Q_EMIT changed();
}

void SharedPlayer::fail() {
  failed_ = true;
  Q_EMIT changed();
}

// A player says that it plays while it still waits for its sound, which may take more than a
// second.
bool SharedPlayer::hasSetOff(std::optional<double> positionMs) {
  if (playerState_ != Playing) {
    isMoving_ = false;
    heardMs_.reset();
  } else if (positionMs && !isMoving_) {
    isMoving_ = heardMs_ && *positionMs > *heardMs_;
    heardMs_ = positionMs;
    if (isMoving_ && std::exchange(isJumping_, false)) jumpTakes_ = clock_->monotonic() - lastSeek_;
    return isMoving_;
  }
  return false;
}

void SharedPlayer::moved() {
  isMoved_ = true;
  isMoving_ = false;
  heardMs_.reset();
}

void SharedPlayer::heard(std::optional<int> state, std::optional<double> positionMs) {
  const bool isOther = state && *state != playerState_;
  playerState_ = state.value_or(playerState_);
  if (positionMs && std::isfinite(*positionMs)) positionMs_ = std::clamp(*positionMs, 0.0, 1e12);
  if (isController_ && positionMs && hasJumped()) moved();
  const bool isNews = hasSetOff(positionMs) || isOther;
  hasBegun_ = hasBegun_ || playerState_ == Playing || playerState_ == Ended;
  if (!isController_) {
    if (isNews) follow();
    return;
  }
  if (!leads_) return takeTheLead();
  // What plays is told once it goes on from there.
  const bool isDue =
      playerState_ != Playing && (!lastReport_ || clock_->monotonic() - *lastReport_ >= jumpPause);
  if (isNews || (isMoved_ && isDue)) report();
}

// A player that has just opened, on coming back or for the full screen, begins to play by itself
// and may stand anywhere: it must not take the meeting with it.
void SharedPlayer::takeTheLead() {
  isMoved_ = false;
  if (session_.isPlaying()) {
    const bool isStopped = hasBegun_ && (playerState_ == Paused || playerState_ == Ended);
    leads_ = isMoving_ || (isStopped && (positionMs_ > 0 || session_.positionMs == 0));
    return report();
  }
  follow();
  leads_ = isInStep_ && playerState_ != Playing;
}

// While he waits for his video, or it makes up for that, his place changes all the time: the others
// would see the same moments over and over. He may also play it faster, or have a line that is
// always too slow.
bool SharedPlayer::goesOnEvenly() {
  const Place now{positionMs_, clock_->monotonic()};
  const Place before = std::exchange(looked_, now);
  const double moved = now.positionMs - before.positionMs, time = millis(now.time - before.time);
  const double pace = moved / std::max(1.0, time);
  const double away = std::abs(positionMs_ - static_cast<double>(expectedMs()));
  const bool isSame = pace > samePace && std::abs(pace - std::exchange(pace_, pace)) < samePace;
  const bool comesBack = away < std::exchange(awayMs_, away);
  return playerState_ == Paused || playerState_ == Ended || std::abs(moved - time) < evenMs ||
         (isSame && !comesBack);
}

// By the controls: a video that comes to a halt, or makes up for that, moves otherwise.
bool SharedPlayer::hasJumped() {
  const Place now{positionMs_, clock_->monotonic()};
  const Place before = std::exchange(heard_, now);
  const double moved = now.positionMs - before.positionMs;
  const double most =
      playerState_ == Playing ? millis(now.time - before.time) + toleranceMs : nearMs;
  return moved < -nearMs || moved > most;
}

void SharedPlayer::report() {
  if (!leads_ || failed_) return;
  lastReport_ = clock_->monotonic();
  looked_ = {positionMs_, *lastReport_};
  isMoved_ = false;
  awayMs_ = 0;
  const QString state = playerState_ == Playing  ? u"playing"_s
                        : playerState_ == Paused ? u"paused"_s
                        : playerState_ == Ended  ? u"ended"_s
                        : session_.isPlaying()   ? u"playing"_s
                                                 : u"paused"_s;
  const auto now = nowMs();
  if (media_->publishState(now, std::llround(positionMs_), state, 1.0)) newestMs_ = now;
}

void SharedPlayer::follow() {
  if (failed_) return;
  const auto ahead = [this] { return positionMs_ - static_cast<double>(expectedMs()); };
  // Whoever reaches the end first waits there; playing on would begin anew.
  if (playerState_ == Ended && ahead() < toleranceMs) {
    isInStep_ = true;
    return;
  }
  // Whoever is last plays on to it.
  if (session_.state == u"ended"_s && playerState_ == Playing && ahead() > -toleranceMs) return;
  if (session_.isPlaying() && playerState_ != Playing) play();
  if (!session_.isPlaying() && playerState_ == Playing) pause();

  // It has opened at the right place. Each jump begins the loading anew: a slow line would never
  // get to play.
  if (playerState_ == NotStarted) return;
  const auto now = clock_->monotonic();
  const bool isLoading = session_.isPlaying() ? !isMoving_ : !hasBegun_ && playerState_ != Paused;
  if (isLoading && now - lastSeek_ < loadingTime) return;
  const bool isFine = isLoading || std::exchange(isInStep_, true);
  if (std::abs(ahead()) <= (isFine ? toleranceMs : nearMs)) return;
  lastSeek_ = now;
  isJumping_ = true;
  // The others go on while it loads.
  const auto place = expectedMs() + (session_.isPlaying() ? std::llround(millis(jumpTakes_)) : 0);
  // What the player says next may be older than the jump.
  positionMs_ = static_cast<double>(place);
  isMoving_ = false;
  heardMs_.reset();
  seek(place);
}

}  // namespace ui
