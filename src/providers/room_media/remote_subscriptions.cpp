#include "providers/room_media/remote_subscriptions.h"

#include <algorithm>

#include "kit/state/basics.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

RemoteSubscriptions::RemoteSubscriptions(kit::Ref ref)
    : clock_(ref.read(kit::clockProvider)), service_(ref.read(services::liveKitServiceProvider)) {}

kit::Task<> RemoteSubscriptions::connected(std::shared_ptr<media::MediaRoom>) {
  timer_ = clock_->every(5s, [this] { checkSound(); });
  apply();
  co_return;
}

void RemoteSubscriptions::updateVideoSubscriptions(QSet<QString> participants) {
  wanted_ = std::move(participants);
  apply();
}

void RemoteSubscriptions::happened(const media::RoomEvent& event) {
  if (const auto* failure = std::get_if<media::event::TrackSubscriptionFailed>(&event))
    return kit::logWarning(
        u"subscribe failed for %1 (%2): %3"_s.arg(failure->identity, failure->sid, failure->error));
  apply();
}

void RemoteSubscriptions::apply() {
  const auto room = service_->room();
  if (!room) return;
  // A copy: the room may change while it is told.
  for (const auto& participant : std::vector(room->remoteParticipants())) {
    for (const auto& one : participant.publications) {
      const bool wanted = one.kind == media::TrackKind::audio ||
                          one.source == media::TrackSource::screenShare ||
                          wanted_.contains(participant.sid);
      if (wanted && !one.subscribed) room->setSubscribed(one.sid, true);
      if (!wanted && one.subscribed && one.track) room->setSubscribed(one.sid, false);
    }
  }
}

// Sound that did not come is asked for again.
void RemoteSubscriptions::checkSound() {
  const auto room = service_->room();
  if (!room) return;
  for (const auto& participant : std::vector(room->remoteParticipants())) {
    for (const auto& one : participant.publications) {
      if (one.kind != media::TrackKind::audio || one.subscribed) continue;
      kit::logWarning(u"Audio not subscribed for %1 — resubscribing"_s.arg(participant.identity));
      room->setSubscribed(one.sid, true);
    }
  }
}

bool showAsSpeaking(const media::Participant& participant) {
  const auto& all = participant.publications;
  const auto sound = std::ranges::find(all, media::TrackKind::audio, &media::Publication::kind);
  return participant.isSpeaking && sound != all.end() && !sound->muted;
}

const kit::Provider<std::shared_ptr<RemoteSubscriptions>> remoteSubscriptionsProvider{
    "remoteSubscriptions",
    [](kit::Ref ref) { return std::make_shared<RemoteSubscriptions>(std::move(ref)); }};

}  // namespace providers
