#include "providers/whiteboard/ink_channel.h"

#include "kit/log.h"
#include "whiteboard/packets.h"

using namespace std::chrono_literals;

namespace providers {
namespace {

using whiteboard::WbOp;

// A lost connection is noticed only after a while; until then sending seems to work.
constexpr kit::Duration unsure = 15s;
constexpr kit::Duration retryDelay = 3s;

kit::Task<> publish(std::shared_ptr<media::MediaRoom> room, QByteArray packet, const char* topic,
                    bool reliable) {
  return room->sendData(std::move(packet),
                        {.topic = QString::fromLatin1(topic), .reliable = reliable});
}

kit::Task<> publishLive(std::shared_ptr<media::MediaRoom> room, QByteArray packet) {
  try {
    co_await publish(room, packet, whiteboard::liveTopic, false);
  } catch (const std::exception&) {
    // The next one follows in a moment.
  }
}

}  // namespace

void InkChannel::attach(std::shared_ptr<media::MediaRoom> room) {
  room_ = std::move(room);
  connectionReturned();
}

void InkChannel::sameBoard() {
  if (std::exchange(isInDoubt_, false)) sendAgain();
}

void InkChannel::anotherBoard() {
  isInDoubt_ = false;
  recent_.clear();
  retry_.cancel();
}

bool InkChannel::isSure() const {
  return !isInDoubt_ && room_ && room_->connectionState() == media::ConnectionState::connected;
}

void InkChannel::commit(const WbOp& op) {
  forgetArrived();
  const auto sent = std::make_shared<Sent>(Sent{op, clock_->monotonic()});
  // Said again later, a clear would take along what was drawn meanwhile. The session tells of it.
  if (!op.as<whiteboard::WbClear>()) recent_ += sent;
  if (isSure()) deliver(shared_from_this(), sent).detach();
}

bool InkChannel::hasDelivered() const {
  return (!room_ || isSure()) && std::ranges::all_of(recent_, &Sent::arrived);
}

void InkChannel::show(const kit::Json& packet) {
  if (room_) publishLive(room_, kit::toJsonBytes(packet)).detach();
}

kit::Task<> InkChannel::deliver(std::shared_ptr<InkChannel> self, SentPtr sent) {
  const auto room = self->room_;
  const bool isStroke = sent->op.as<whiteboard::WbStroke>() != nullptr;
  sent->arrived = false;
  try {
    for (const auto& packet : whiteboard::packetsOf(sent->op))
      co_await publish(room, packet, whiteboard::committedTopic, true);
    sent->arrived = true;
    co_return;
  } catch (const std::exception&) {
    kit::logWarning((isStroke ? QStringLiteral("Whiteboard stroke chunk publish failed: ")
                              : QStringLiteral("Whiteboard publish failed: ")) +
                    kit::currentErrorText());
  }
  const std::weak_ptr weak = self;
  self->retry_ = self->clock_->after(retryDelay, [weak] {
    if (const auto channel = weak.lock()) channel->sendAgain();
  });
}

void InkChannel::sendAgain() {
  if (!isSure()) return;
  for (const auto& sent : QList(recent_)) deliver(shared_from_this(), sent).detach();
}

void InkChannel::forgetArrived() {
  // While the connection is down, what seemed to arrive stays in doubt.
  if (!isSure()) return;
  const auto now = clock_->monotonic();
  recent_.removeIf([now](const SentPtr& sent) { return sent->arrived && now - sent->at > unsure; });
}

}  // namespace providers
