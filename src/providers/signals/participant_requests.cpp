#include "providers/signals/participant_requests.h"

#include "kit/json.h"
#include "kit/state/basics.h"
#include "services/media/livekit_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString requestTopic = u"request"_s;

constexpr std::pair<ParticipantRequestKind, const char*> words[] = {
    {ParticipantRequestKind::unmute, "audio"},
    {ParticipantRequestKind::startVideo, "video"},
};

const char* wordOf(ParticipantRequestKind kind) {
  return std::ranges::find(words, kind, [](const auto& entry) { return entry.first; })->second;
}

}  // namespace

kit::Task<> ParticipantRequestsNotifier::ask(QString identity, Kind kind) {
  const auto room = ref().read(services::liveKitServiceProvider)->room();
  if (!room) co_return;
  const kit::Json packet{{"t", "req"}, {"k", wordOf(kind)}};
  const media::DataOptions options{.topic = requestTopic, .destinations = {identity}};
  co_await room->sendData(kit::toJsonBytes(packet), options);
}

kit::Task<> ParticipantRequestsNotifier::askAllToStartVideo() {
  const auto kept = self();
  const auto room = ref().read(services::liveKitServiceProvider)->room();
  if (!room) co_return;
  QStringList identities;
  for (const auto& person : room->remoteParticipants()) identities += person.identity;
  for (const auto& identity : std::as_const(identities))
    if (alive()) co_await askToStartVideo(identity);
}

void ParticipantRequestsNotifier::receive(const media::event::DataReceived& packet,
                                          const media::Participant* sender) {
  if (packet.topic != requestTopic) return;
  const auto message = kit::parseJson(packet.data);
  if (!message || kit::textMember(*message, "t") != u"req") return;
  const auto word = kit::textMember(*message, "k");
  const auto now = ref().read(kit::clockProvider)->monotonic();
  for (const auto& [kind, name] : words)
    if (word == QLatin1String(name) && allowed_.take(packet.identity, now)) {
      auto next = state();
      next.renew({sender ? sender->name : QString(), kind});
      setState(next);
    }
}

const kit::NotifierProvider<ParticipantRequestsNotifier> participantRequestsProvider{
    "participantRequests", kit::Keep::always};

}  // namespace providers
