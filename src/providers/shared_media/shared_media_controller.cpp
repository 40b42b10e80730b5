#include "providers/shared_media/shared_media_controller.h"

#include "core/utils/server_time.h"
#include "kit/log.h"
#include "kit/state/basics.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/rights/rights.h"
#include "providers/room_session/leaders.h"
#include "providers/room_session/room_notifier.h"
#include "providers/shared_media/stage_taken.h"
#include "services/realtime/ws_destinations.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace providers {
namespace {

constexpr kit::Duration syncPatience = 10s;

}  // namespace

SharedMediaState SharedMediaController::build() {
  ref().onDispose([this] {
    frames_.cancel();
    relayed_.reset();
    silence_.cancel();
    leaders_.cancel();
  });
  // Every start opens a player anew.
  constexpr kit::Rate rate{.burst = 8, .perSecond = 2};
  relayed_.emplace(ref().read(kit::clockProvider), rate, rate,
                   [this](const SharedMediaSession& session) { onRelayed(session); });
  // What follows changes this state.
  kit::postNextTurn([this, weak = weak_from_this()] {
    const auto kept = weak.lock();
    if (kept && alive()) followSurroundings();
  });
  return {};
}

void SharedMediaController::followSurroundings() {
  ref().listen(
      roomNotifierProvider,
      [this](const auto*, const RoomState&) {
        syncIdentity();
        waitForStage();
      },
      kit::Fire::atOnceToo);
  ref().listen(stageIsTakenProvider(meetingId_), [this](const auto*, bool) { waitForStage(); });
  frames_ = ref()
                .holder(webSocketNotifierProvider)
                ->subscribe(services::WsDestinations::meetingEvents(meetingId_),
                            [this](const auto& frame) { onFrame(frame); });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { requestSync(); }),
               kit::Fire::atOnceToo);
}

void SharedMediaController::syncIdentity() {
  const QString chatId = ref().read(ownPlaceProvider).canonicalId;
  if (chatId.isEmpty()) return;
  auto next = state();
  next.myChatId = chatId;
  setState(std::move(next));
}

// Nobody sees a video under a whiteboard or a shared screen: it waits where it was.
void SharedMediaController::waitForStage() {
  if (!ref().read(roomNotifierProvider).isLive() || !state().isLocalController()) return;
  const bool isTaken = ref().read(stageIsTakenProvider(meetingId_));
  auto session = *state().session;
  if (isTaken ? !session.isPlaying() : !waitsAtMs_) return;

  const auto nowMs = core::serverNow(*ref().read(kit::clockProvider)).millis();
  // Whatever still plays after that is older news: the place stays.
  if (!waitsAtMs_) waitsAtMs_ = session.expectedPositionMs(nowMs);
  session.state = isTaken ? u"paused"_s : u"playing"_s;
  session.positionMs = *waitsAtMs_;
  session.anchorTsMs = nowMs;
  if (!isTaken) waitsAtMs_.reset();
  // The player opens before the service has relayed this.
  onSession(session);
  publish(session);
}

void SharedMediaController::requestSync() {
  begun_.reset();  // what comes now is all there is
  ask(3);
}

// Some services say nothing when no video is shared. A dead line is found out by the last time.
// Whoever drives the video can end it himself.
void SharedMediaController::ask(int times) {
  const auto line = ref().holder(webSocketNotifierProvider);
  line->send(kit::Json::object(), u"/app/meeting/%1/shared-media/sync"_s.arg(meetingId_));
  silence_ = ref().read(kit::clockProvider)->after(syncPatience, [this, times] {
    if (!state().session || state().isLocalController()) return;
    if (!ref().read(webSocketNotifierProvider).isConnected()) return;
    if (times > 1) return ask(times - 1);
    onSession({});
  });
}

void SharedMediaController::onFrame(const services::StompFrame& frame) {
  if (!alive() || frame.body.isEmpty()) return;
  try {
    const auto json = kit::parseJson(frame.body);
    if (!json || !json->is_object()) throw std::runtime_error("no JSON object");
    const auto* session = kit::member(*json, "session");
    if (kit::textMember(*json, "type") != u"SHARED_MEDIA"_s || !session || session->is_null())
      return;
    if (!session->is_object()) throw std::runtime_error("the session is no object");
    relayed_->take({}, SharedMediaSession::fromJson(*session));
  } catch (const std::exception&) {
    kit::logWarning(u"Failed to parse shared-media frame: "_s + kit::currentErrorText());
  }
}

// A line that has died takes everything for a while: only what the service tells next shows whether
// the end has reached it.
void SharedMediaController::onRelayed(const SharedMediaSession& session) {
  if (begun_ && session.sourceId == begun_->sourceId && session.anchorTsMs >= begun_->anchorTsMs)
    begun_.reset();
  const auto toStop = std::exchange(toStop_, std::nullopt);
  const bool isStopped = toStop && session.isActive() && session.sourceId == toStop->sourceId &&
                         session.controllerChatId == toStop->controllerChatId;
  if (!isStopped) return onSession(session);
  onSession({});
  if (!publish({})) toStop_ = session;
}

void SharedMediaController::onSession(const SharedMediaSession& session) {
  silence_.cancel();
  auto next = state();
  const bool isSame = next.session && next.session->sourceId == session.sourceId;
  next.session = session.isActive() ? std::optional(session) : std::nullopt;
  next.isAbandoned = next.isAbandoned && next.session;
  next.isMuted = next.isMuted && next.session && isSame;
  setState(std::move(next));
  leaders_.cancel();
  if (!session.isActive()) return;
  leaders_ = ref().subscribe(
      leadersAreGoneProvider(session.controllerChatId.value_or(QString())),
      [this](const bool*, const bool& areGone) {
        auto next = state();
        next.isAbandoned = areGone;
        setState(std::move(next));
      },
      kit::Fire::atOnceToo);
  waitForStage();
}

bool SharedMediaController::startYoutube(const QString& videoId, std::int64_t nowMs) {
  return begin(
      {.provider = u"youtube"_s, .sourceId = videoId, .state = u"playing"_s, .anchorTsMs = nowMs});
}

bool SharedMediaController::startFile(const QString& objectKey, std::int64_t nowMs,
                                      const QString& title) {
  return begin({.provider = u"file"_s,
                .sourceId = objectKey,
                .title = title,
                .state = u"playing"_s,
                .anchorTsMs = nowMs});
}

// It may be the one that was ended just before.
bool SharedMediaController::begin(SharedMediaSession session) {
  demand(ref(), Act::lead);
  const bool waits = ref().read(stageIsTakenProvider(meetingId_));
  if (waits) session.state = u"paused"_s;
  if (!publish(session)) return false;
  toStop_.reset();
  begun_ = session;
  waitsAtMs_ = waits ? std::optional(session.positionMs) : std::nullopt;
  return true;
}

void SharedMediaController::stop() {
  if (!alive() || !mayStop()) return;
  toStop_ = state().session;
  onSession({});
  publish({});
}

bool SharedMediaController::mayStop() const {
  return state().isLocalController() || state().isAbandoned || ref().read(mayProvider(Act::lead));
}

void SharedMediaController::setMuted(bool muted) {
  auto next = state();
  next.isMuted = muted && next.session;
  setState(std::move(next));
}

bool SharedMediaController::publishState(std::int64_t anchorTsMs, std::int64_t positionMs,
                                         const QString& state, double rate) {
  if (!this->state().isActive() || !this->state().isLocalController()) return false;
  if (begun_) return false;  // what still plays here would take its place again
  auto session = *this->state().session;
  session.anchorTsMs = anchorTsMs;
  session.positionMs = positionMs;
  session.state = state;
  session.rate = rate;
  return publish(session);
}

bool SharedMediaController::publish(const SharedMediaSession& session) {
  return ref()
      .holder(webSocketNotifierProvider)
      ->send({{"type", "SHARED_MEDIA"}, {"session", session.toJson()}},
             u"/app/meeting/%1/shared-media"_s.arg(meetingId_));
}

const kit::Family<kit::NotifierProvider<SharedMediaController>, QString>
    sharedMediaNotifierProvider{"sharedMedia", kit::Keep::whileUsed};

}  // namespace providers
