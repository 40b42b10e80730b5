#include "providers/devices/remote_subscriptions.h"

#include <algorithm>

#include "kit/state/basics.h"
#include "providers/rights/person_facts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// Who pages quickly does not ask for every page on the way.
constexpr auto betweenPages = 250ms;

// The server compares heights, with the one that the camera had when it was published. A phone that
// was held upright then may lie now, and its pictures are only as high as they were wide.
QSize asPublished(QSize shown, QSize published) {
  const bool mayLie = published.height() > published.width() && shown.width() > shown.height();
  return mayLie ? shown.transposed() : shown;
}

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
  told_.clear();
  missing_.clear();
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
  // A new track comes as good as it can be; a new connection knows nothing of what was told before.
  if (const auto* track = std::get_if<TrackSubscribed>(&event)) told_[track->sid] = QSize();
  if (std::holds_alternative<Reconnected>(event)) told_.clear();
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

// An empty size is the largest; none is for what nobody shall see or hear. What is encrypted from
// end to end would be heard as noise.
std::optional<QSize> RemoteSubscriptions::sizeOf(const media::Participant& participant,
                                                 const media::Publication& one) const {
  if (one.encrypted || one.refused || waitsToBeLetIn(participant)) return std::nullopt;
  if (one.kind == media::TrackKind::audio || one.source == media::TrackSource::screenShare)
    return QSize();
  const auto shown = shown_.constFind(participant.sid);
  if (shown == shown_.constEnd() || &one != participant.face()) return std::nullopt;
  return asPublished(*shown, one.size);
}

void RemoteSubscriptions::apply() {
  const auto room = service_->room();
  if (!room || !room->localParticipant().permissions.canSubscribe) return;
  // A copy: the room may change while it is told.
  for (const auto& participant : std::vector(room->remoteParticipants())) {
    for (const auto& one : participant.publications) {
      const auto size = sizeOf(participant, one);
      if (size && !one.subscribed) room->setSubscribed(one.sid, true);
      if (one.track) show(*room, one.sid, size);
    }
  }
}

// What was received once is paused while nobody wants it, and never given back: a server can fail
// to bring it a second time.
void RemoteSubscriptions::show(media::MediaRoom& room, const QString& sid,
                               std::optional<QSize> size) {
  const auto told = told_.find(sid);
  if (told != told_.end() && told->second == size) return;
  told_[sid] = size;
  room.setShown(sid, size);
}

// What is wanted and has not come from one look to the next is asked for anew.
void RemoteSubscriptions::lookAfter() {
  const auto room = service_->room();
  if (!room || !room->localParticipant().permissions.canSubscribe) return;
  std::set<QString> missing;
  for (const auto& participant : std::vector(room->remoteParticipants())) {
    for (const auto& one : participant.publications) {
      if (one.track || one.muted || !sizeOf(participant, one)) continue;
      if (one.subscribed && !missing_.contains(one.sid)) {
        missing.insert(one.sid);
        continue;
      }
      kit::logWarning(u"%1 not subscribed for %2 — resubscribing"_s.arg(
          one.kind == media::TrackKind::audio ? u"Audio"_s : u"Video"_s, participant.identity));
      room->setSubscribed(one.sid, false);
      room->setSubscribed(one.sid, true);
    }
  }
  missing_ = std::move(missing);
}

const kit::Provider<std::shared_ptr<RemoteSubscriptions>> remoteSubscriptionsProvider{
    "remoteSubscriptions",
    [](kit::Ref ref) { return std::make_shared<RemoteSubscriptions>(std::move(ref)); }};

}  // namespace providers
