#include "providers/shared_media/shared_media_controller.h"

#include "kit/log.h"
#include "kit/state/basics.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"
#include "services/realtime/ws_destinations.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration longestAbsence = 15s;

}  // namespace

SharedMediaState SharedMediaController::build() {
  ref().onDispose([this] {
    frames_.cancel();
    relayed_.reset();
    abandoning_.reset();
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
      [this](const auto*, const RoomState& room) {
        syncIdentity();
        // The room tells of every word that is spoken; who is in it changes seldom.
        QStringList people;
        for (const auto& person : room.participants()) people += person.identity;
        if (std::exchange(people_, people) != people) lookForLeaders();
      },
      kit::Fire::atOnceToo);
  ref().listen(coHostProvider, [this](const auto*, const auto&) { lookForLeaders(); });
  frames_ = ref()
                .holder(webSocketNotifierProvider)
                ->subscribe(services::WsDestinations::meetingEvents(meetingId_),
                            [this](const auto& frame) { onFrame(frame); });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { requestSync(); }),
               kit::Fire::atOnceToo);
}

void SharedMediaController::syncIdentity() {
  const auto room = ref().read(roomNotifierProvider);
  const auto* token = room.token();
  if (!token || token->chatParticipantId.value_or(QString()).isEmpty()) return;
  auto next = state();
  next.myChatId = token->chatParticipantId;
  setState(std::move(next));
}

// Without its leader and without hosts a video would stay on everybody's stage for good. Whoever
// has only lost his line for a moment finds it as it was.
void SharedMediaController::lookForLeaders() {
  const auto show = [this](bool isAbandoned) {
    auto next = state();
    next.isAbandoned = isAbandoned;
    setState(std::move(next));
  };
  if (!state().session || canBeEnded()) {
    abandoning_.reset();
    show(false);
  } else if (!abandoning_) {
    abandoning_ = ref().read(kit::clockProvider)->after(longestAbsence, [show] { show(true); });
  }
}

bool SharedMediaController::canBeEnded() const {
  const auto room = ref().read(roomNotifierProvider);
  if (!room.isLive() || state().isLocalController() || ref().read(effectiveHostProvider))
    return true;
  const auto coHosts = ref().read(coHostProvider);
  return std::ranges::any_of(room.participants(), [&](const media::Participant& person) {
    return chatIdOf(person) == state().session->controllerChatId || leadsMeeting(person, coHosts);
  });
}

void SharedMediaController::requestSync() {
  ref()
      .holder(webSocketNotifierProvider)
      ->send(kit::Json::object(), u"/app/meeting/%1/shared-media/sync"_s.arg(meetingId_));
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
  const auto toStop = std::exchange(toStop_, std::nullopt);
  const bool isStopped = toStop && session.isActive() && session.sourceId == toStop->sourceId &&
                         session.controllerChatId == toStop->controllerChatId;
  if (!isStopped) return onSession(session);
  onSession({});
  if (!publish({})) toStop_ = session;
}

void SharedMediaController::onSession(const SharedMediaSession& session) {
  auto next = state();
  next.session = session.isActive() ? std::optional(session) : std::nullopt;
  setState(std::move(next));
  lookForLeaders();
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
bool SharedMediaController::begin(const SharedMediaSession& session) {
  demand(ref(), Act::lead);
  const bool isSent = publish(session);
  if (isSent) toStop_.reset();
  return isSent;
}

void SharedMediaController::stop() {
  if (!alive()) return;
  if (!state().isLocalController() && !state().isAbandoned && !ref().read(mayProvider(Act::lead)))
    return;
  toStop_ = state().session;
  onSession({});
  publish({});
}

void SharedMediaController::publishState(std::int64_t anchorTsMs, std::int64_t positionMs,
                                         const QString& state, double rate) {
  if (!this->state().isActive() || !this->state().isLocalController()) return;
  auto session = *this->state().session;
  session.anchorTsMs = anchorTsMs;
  session.positionMs = positionMs;
  session.state = state;
  session.rate = rate;
  publish(session);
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
