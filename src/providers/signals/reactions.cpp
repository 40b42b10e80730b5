#include "providers/signals/reactions.h"

#include "kit/json.h"
#include "providers/signals/display_prefs.h"
#include "services/media/livekit_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

const QString reactionTopic = u"reaction"_s;
constexpr auto lifetime = 5500ms;

kit::Task<> publish(std::shared_ptr<media::MediaRoom> room, QString emoji) {
  const kit::Json packet{{"t", "rx"}, {"e", emoji}};
  const media::DataOptions options{.topic = reactionTopic, .reliable = false};
  try {
    co_await room->sendData(kit::toJsonBytes(packet), options);
  } catch (const std::exception&) {
    kit::logDebug(u"A reaction was not sent: "_s + kit::currentErrorText());
  }
}

}  // namespace

void ReactionsNotifier::send(const QString& emoji) {
  if (!ref().read(displayPrefsProvider).showReactions) return;
  const auto service = ref().read(services::liveKitServiceProvider);
  add(emoji, service->localParticipant());
  if (service->room()) publish(service->room(), emoji).detach();
}

void ReactionsNotifier::receive(const media::event::DataReceived& packet,
                                const media::Participant* sender) {
  if (packet.topic != reactionTopic) return;
  const auto message = kit::parseJson(packet.data);
  if (!message || kit::textMember(*message, "t") != u"rx") return;
  if (const auto emoji = kit::textMember(*message, "e")) add(*emoji, sender);
}

void ReactionsNotifier::add(const QString& emoji, const media::Participant* sender) {
  const auto now = ref().read(kit::clockProvider)->now().micros();
  const QString id = QString::number(now) + u'_' + QString::number(sequence_++);
  setState(state() + QList{ReactionEvent{id, emoji, sender ? sender->name : QString(),
                                         sender ? sender->identity : QString()}});
  expire(id).detach();
}

kit::Task<> ReactionsNotifier::expire(QString id) {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  co_await kit::sleep(*clock, lifetime);
  if (!alive()) co_return;
  auto live = state();
  live.removeIf([&](const ReactionEvent& one) { return one.id == id; });
  setState(std::move(live));
}

const kit::NotifierProvider<ReactionsNotifier> reactionsProvider{"reactions"};
const kit::Family<kit::Provider<std::optional<ReactionEvent>>, QString> tileReactionProvider{
    "tileReaction",
    [](kit::Ref ref, const QString& identity) -> std::optional<ReactionEvent> {
      const auto live = ref.watch(reactionsProvider);
      for (auto one = live.crbegin(); one != live.crend() && !identity.isEmpty(); ++one)
        if (one->identity == identity) return *one;
      return std::nullopt;
    },
    kit::Keep::whileUsed};

}  // namespace providers
