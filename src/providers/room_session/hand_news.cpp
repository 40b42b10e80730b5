#include "providers/room_session/hand_news.h"

#include "kit/json.h"
#include "kit/state/basics.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/hand_raise.h"
#include "services/media/livekit_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

const QString handTopic = u"hand"_s;
constexpr kit::Duration longestGap = 10min;  // in which somebody may miss that a hand went down

}  // namespace

HandNews::HandNews(kit::Ref ref)
    : ref_(std::move(ref)),
      hands_(ref_.read(kit::clockProvider), {.burst = 5, .perSecond = 1},
             {.burst = 400, .perSecond = 100},
             [this](const Hand& hand) { showHand(ref_, hand.identity, hand.isRaised); }) {}

void HandNews::start() {
  // For those whose line to the service is down at this moment.
  ref_.listen(localHandRaisedProvider, [this](const bool*, const bool& isRaised) {
    if (!isRaised) lowered_ = ref_.read(kit::clockProvider)->monotonic();
    tell({}).detach();
  });
  // When the answer to its owner's wish is lost, all others know of a hand and he does not.
  ref_.listen(webSocketNotifierProvider, withEachConnection([this] { tell({}).detach(); }));
}

// The others may have forgotten the hand of somebody who was away for long, or remember one from a
// program that was killed.
kit::Task<> HandNews::entered() {
  const auto room = ref_.read(services::liveKitServiceProvider)->room();
  if (room && !room->remoteParticipants().empty()) tell({}).detach();
  co_return;
}

void HandNews::happened(const media::RoomEvent& event) {
  const auto* const newcomer = std::get_if<media::event::ParticipantConnected>(&event);
  if (!newcomer) return;
  const auto now = ref_.read(kit::clockProvider)->monotonic();
  const bool wasUp = lowered_ && now - *lowered_ < longestGap;
  if (wasUp || ref_.read(localHandRaisedProvider)) tell({newcomer->identity}).detach();
}

kit::Task<> HandNews::tell(QStringList to) {
  const auto kept = shared_from_this();
  const auto room = ref_.read(services::liveKitServiceProvider)->room();
  if (!room) co_return;
  const kit::Json packet{{"t", "hand"}, {"up", ref_.read(localHandRaisedProvider)}};
  try {
    co_await room->sendData(kit::toJsonBytes(packet), {.topic = handTopic, .destinations = to});
  } catch (const std::exception&) {
    kit::logInfo(u"[room] a hand was not told of: "_s + kit::currentErrorText());
  }
}

void HandNews::receive(const media::event::DataReceived& packet) {
  if (packet.topic != handTopic || packet.identity.isEmpty()) return;
  const auto message = kit::parseJson(packet.data);
  const auto isRaised = message ? kit::boolMember(*message, "up") : std::nullopt;
  if (isRaised) hands_.take(packet.identity, {packet.identity, *isRaised});
}

const kit::Provider<std::shared_ptr<HandNews>> handNewsProvider{
    "handNews", [](kit::Ref ref) {
      const auto news = std::make_shared<HandNews>(ref);
      news->start();
      return news;
    }};

}  // namespace providers
