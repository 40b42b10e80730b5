#include "providers/room_session/host_ring_provider.h"

#include "core/constants/api_endpoints.h"
#include "data/record.h"
#include "data/repositories/replies.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "services/realtime/ws_destinations.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using core::ApiEndpoints;

namespace providers {
namespace {

using data::field;
constexpr data::Field<RingCandidate> candidateFields[] = {
    field<&RingCandidate::canonicalId>,
    field<&RingCandidate::displayName>,
    data::lenient<&RingCandidate::ringable>,
    field<&RingCandidate::reason>,
};

QList<RingCandidate> readCandidates(const kit::Json& reply) {
  auto candidates = data::lenientList<RingCandidate>(reply, "candidates");
  candidates.removeIf([](const RingCandidate& one) { return one.canonicalId.isEmpty(); });
  return candidates;
}

}  // namespace

RingCandidate RingCandidate::fromJson(const kit::Json& json) {
  return data::readRecord(json, candidateFields);
}

RingHostState RingHostNotifier::build() {
  client_ = ref().read(core::apiClientProvider);
  ref().onDispose([this] {
    topics_.clear();
    nextLook_.cancel();
  });
  ref().listen(webSocketNotifierProvider, [this](const auto*, const auto&) { sync(); });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { askAgain(); }));
  ref().listen(roomNotifierProvider, [this](const RoomState* before, const RoomState& now) {
    if (before && before->participants().size() == now.participants().size()) return;
    lookTwice(800ms);
  });
  sync();
  begin().detach();
  return {};
}

kit::Task<> RingHostNotifier::begin() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await refresh();
}

// One subscription of each kind for each connection.
void RingHostNotifier::sync() {
  const bool connected = ref().read(webSocketNotifierProvider).isConnected();
  if (connected == !topics_.empty()) return;
  topics_.clear();
  if (!connected) return;
  const auto channel = ref().holder(webSocketNotifierProvider);
  for (const auto& topic :
       {u"/user/queue/ring-status"_s, services::WsDestinations::meetingHosts(meetingId_)})
    topics_.push_back(
        channel->subscribe(topic, [this](const services::StompFrame& frame) { onStatus(frame); }));
}

// How a call went that rang before a gap is told to nobody; it must not keep from calling again.
void RingHostNotifier::askAgain() {
  auto next = state();
  next.states.removeIf(
      [](QMap<QString, QString>::iterator one) { return one.value() == u"RINGING"; });
  setState(std::move(next));
  refresh().detach();
}

// Some services tell of a change a moment before it can be read.
void RingHostNotifier::lookTwice(kit::Duration pause) {
  const auto clock = ref().read(kit::clockProvider);
  nextLook_ = clock->after(pause, [this, clock] {
    refresh().detach();
    nextLook_ = clock->after(2s, [this] { refresh().detach(); });
  });
}

kit::Task<> RingHostNotifier::refresh() {
  const auto kept = self();
  const auto mine = loads_.next();
  auto next = state();
  next.loading = true;
  setState(next);
  std::optional<QList<RingCandidate>> candidates;
  try {
    const auto reply = co_await client_->get(ApiEndpoints::ringCandidates(meetingId_));
    candidates = readCandidates(reply.data);
  } catch (const std::exception&) {
    kit::logWarning(u"[ring-host] candidates failed: "_s + kit::currentErrorText());
  }
  if (!alive() || !mine.current()) co_return;
  next = state();
  next.loading = false;
  if (candidates) next.candidates = *candidates;
  setState(next);
}

kit::Task<> RingHostNotifier::ring(QString canonicalId) {
  return post({{"targets", kit::Json::array({canonicalId})}}, canonicalId);
}

kit::Task<> RingHostNotifier::ringAll() { return post({{"all", true}}, {}); }

kit::Task<> RingHostNotifier::post(kit::Json body, QString target) {
  const auto kept = self();
  if (!ref().read(mayProvider(Act::lead))) co_return;
  if (!target.isEmpty()) mark(target, u"RINGING"_s);
  try {
    co_await client_->post(ApiEndpoints::ringInvitees(meetingId_), body);
    co_return;
  } catch (const std::exception&) {
    kit::logWarning(u"[ring-host] ring failed: "_s + kit::currentErrorText());
  }
  if (!alive() || target.isEmpty()) co_return;
  auto next = state();
  next.states.remove(target);
  setState(std::move(next));
}

void RingHostNotifier::mark(const QString& canonicalId, const QString& ringState) {
  auto next = state();
  next.states[canonicalId] = ringState;
  setState(std::move(next));
}

void RingHostNotifier::onStatus(const services::StompFrame& frame) {
  if (frame.body.isEmpty()) return;
  const auto message = kit::parseJson(frame.body);
  if (!message || !message->is_object())
    return kit::logWarning(u"[ring-host] unreadable status frame"_s);
  const auto canonicalId = kit::textMember(*message, "canonicalId");
  const auto ringState = kit::textMember(*message, "state");
  if (kit::textMember(*message, "event") != u"RING_STATUS" || !canonicalId || !ringState) return;
  mark(*canonicalId, *ringState);
  if (*ringState != u"RINGING") lookTwice(0s);
}

const kit::Family<kit::NotifierProvider<RingHostNotifier>, QString> ringHostProvider{
    "ringHost", kit::Keep::whileUsed};

}  // namespace providers
