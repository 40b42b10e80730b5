#include "providers/devices/remote_subscriptions.h"

#include <algorithm>

#include "kit/state/basics.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// Who pages quickly does not ask for every page on the way.
constexpr auto betweenPages = 250ms;
// A camera that is hidden is paused, and given back only when nobody turns back to it.
constexpr auto keptWhileHidden = 15s;

}  // namespace

RemoteSubscriptions::RemoteSubscriptions(kit::Ref ref)
    : clock_(ref.read(kit::clockProvider)), service_(ref.read(services::liveKitServiceProvider)) {}

kit::Task<> RemoteSubscriptions::connected(std::shared_ptr<media::MediaRoom>) {
  timer_ = clock_->every(5s, [this] { lookAfter(); });
  apply();
  co_return;
}

void RemoteSubscriptions::ended() {
  timer_.cancel();
  cameras_.clear();
  recorded_.clear();
}

void RemoteSubscriptions::updateVideoSubscriptions(Shown participants) {
  changeWish(onStage_, std::move(participants));
}

void RemoteSubscriptions::updateRecorded(Shown participants) {
  changeWish(recorded_, std::move(participants));
}

void RemoteSubscriptions::changeWish(Shown& wish, Shown participants) {
  if (wish == participants) return;
  wish = std::move(participants);
  if (!pausing_) follow();
}

// An empty size is the largest.
RemoteSubscriptions::Shown RemoteSubscriptions::wanted() const {
  Shown all = onStage_;
  for (auto one = recorded_.cbegin(); one != recorded_.cend(); ++one) {
    const auto seen = all.find(one.key());
    if (seen == all.end())
      all.insert(one.key(), *one);
    else if (!seen->isEmpty())
      *seen = one->isEmpty() ? *one : seen->expandedTo(*one);
  }
  return all;
}

void RemoteSubscriptions::follow() {
  const Shown now = wanted();
  pausing_ = now != shown_;
  if (!pausing_) return;
  shown_ = now;
  pause_ = clock_->after(betweenPages, [this] { follow(); });
  apply();
}

void RemoteSubscriptions::happened(const media::RoomEvent& event) {
  using namespace media::event;
  if (const auto* failure = std::get_if<TrackSubscriptionFailed>(&event))
    return kit::logWarning(
        u"subscribe failed for %1 (%2): %3"_s.arg(failure->identity, failure->sid, failure->error));
  // A new track and a new connection know nothing of what was told before.
  if (const auto* track = std::get_if<TrackSubscribed>(&event)) cameras_.erase(track->sid);
  if (std::holds_alternative<Reconnected>(event)) cameras_.clear();
  if (const auto* change = std::get_if<ParticipantSidChanged>(&event))
    rename(change->formerSid, change->identity);
  apply();
}

void RemoteSubscriptions::rename(const QString& formerSid, const QString& identity) {
  for (const auto& participant : service_->room()->remoteParticipants())
    for (Shown* const people : {&onStage_, &recorded_, &shown_})
      if (participant.identity == identity && people->contains(formerSid))
        people->insert(participant.sid, people->take(formerSid));
}

void RemoteSubscriptions::apply() {
  const auto room = service_->room();
  if (!room) return;
  // A copy: the room may change while it is told.
  for (const auto& participant : std::vector(room->remoteParticipants())) {
    const auto size = shown_.constFind(participant.sid);
    for (const auto& one : participant.publications) {
      if (one.kind == media::TrackKind::audio || one.source == media::TrackSource::screenShare) {
        if (!one.subscribed) room->setSubscribed(one.sid, true);
      } else if (size != shown_.constEnd()) {
        show(*room, one, *size);
      } else if (one.subscribed && one.track) {
        hide(*room, one);
      }
    }
  }
}

void RemoteSubscriptions::show(media::MediaRoom& room, const media::Publication& camera,
                               QSize size) {
  if (!camera.subscribed) room.setSubscribed(camera.sid, true);
  if (!camera.track) return;
  Camera& told = cameras_[camera.sid];
  if (std::exchange(told.hiddenSince, std::nullopt)) room.setPaused(camera.sid, false);
  if (std::exchange(told.size, size) != size) room.setShownSize(camera.sid, size);
}

void RemoteSubscriptions::hide(media::MediaRoom& room, const media::Publication& camera) {
  Camera& told = cameras_[camera.sid];
  if (told.hiddenSince) return;
  told.hiddenSince = clock_->monotonic();
  room.setPaused(camera.sid, true);
}

void RemoteSubscriptions::lookAfter() {
  const auto room = service_->room();
  if (!room) return;
  for (auto at = cameras_.begin(); at != cameras_.end();) {
    const auto [sid, camera] = *at;
    const bool isForgotten =
        camera.hiddenSince && clock_->monotonic() - *camera.hiddenSince >= keptWhileHidden;
    at = isForgotten ? cameras_.erase(at) : std::next(at);
    if (isForgotten) room->setSubscribed(sid, false);
  }
  // Sound that did not come is asked for again.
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
