#include "providers/signals/reactions.h"

#include "kit/json.h"
#include "providers/choices/switches.h"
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

// Some programs leave out the mark that asks for the coloured form.
QString plain(QString emoji) { return emoji.remove(QChar(0xFE0F)); }

}  // namespace

const QStringList& reactionEmoji() {
  static const QStringList all{u"😂"_s,    u"❤️"_s, u"😍"_s, u"👏"_s, u"🔥"_s, u"😔"_s,
                               u"🙂"_s, u"😜"_s,      u"😢"_s, u"😩"_s, u"💜"_s, u"😐"_s};
  return all;
}

void ReactionsNotifier::send(const QString& emoji) {
  if (!ref().read(displayPrefsProvider).showReactions) return;
  const auto service = ref().read(services::liveKitServiceProvider);
  if (add(emoji, service->localParticipant()) && service->room())
    publish(service->room(), emoji).detach();
}

void ReactionsNotifier::receive(const media::event::DataReceived& packet,
                                const media::Participant* sender) {
  if (packet.topic != reactionTopic) return;
  const auto message = kit::parseJson(packet.data);
  if (!message || kit::textMember(*message, "t") != u"rx") return;
  if (const auto emoji = kit::textMember(*message, "e")) add(*emoji, sender);
}

bool ReactionsNotifier::add(const QString& emoji, const media::Participant* sender) {
  const auto& all = reactionEmoji();
  const auto known = std::ranges::find(all, plain(emoji), plain);
  const auto clock = ref().read(kit::clockProvider);
  const QString identity = sender ? sender->identity : QString();
  if (known == all.end() || !allowed_.take(identity, clock->monotonic())) return false;
  const QString id = QString::number(clock->now().micros()) + u'_' + QString::number(sequence_++);
  setState(state() + QList{ReactionEvent{id, *known, sender ? sender->name : QString(), identity}});
  expire(id).detach();
  return true;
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

const kit::NotifierProvider<ReactionsNotifier> reactionsProvider{"reactions", kit::Keep::always};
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
