#include "media/ffi/sending.h"

#include <algorithm>

#include "media/ffi/convert.h"
#include "platform/memory.h"

namespace media::ffi {
namespace {

using namespace std::chrono_literals;

// So long it can take until a dead connection is noticed.
constexpr auto maybeLost = 10s;

}  // namespace

kit::Task<Publication> Sending::publish(std::shared_ptr<LocalTrack> track, PublishOptions options) {
  const auto self = shared_from_this();
  const auto local = std::dynamic_pointer_cast<FfiLocalTrack>(track);
  if (!local) throw MediaError("this track cannot be published");
  if (mirror_->isOver()) throw MediaError("the media room is closed");
  // The server would only let the request run out of time.
  if (!mirror_->local.permissions.allows(options.source))
    throw MediaError("publishing is not allowed", MediaProblem::notAllowed);
  pb::FfiRequest request;
  auto* const publish = request.mutable_publish_track();
  publish->set_local_participant_handle(participant_.id());
  publish->set_track_handle(local->beginSending());
  *publish->mutable_options() = publishOptionsTo(options, track->kind());
  const int withdrawals = withdrawals_[options.source];
  auto underWay = underWay_;
  const Event answer = co_await Library::instance().call(std::move(request));
  underWay.reset();
  check(answer->publish_track());

  Publication publication = publicationOf(answer->publish_track().publication().info());
  publication.track = track;
  publication.muted = track->isMuted();
  Held& held = held_[publication.sid];
  held.publication = Handle(answer->publish_track().publication().handle());
  follow(held, local);
  local->holdBack(isHeldBack_);
  mirror_->local.publications.push_back(publication);
  mirror_->tell(event::LocalTrackPublished{publication.sid});
  if (withdrawals == withdrawals_[options.source]) co_return publication;
  // The server has taken it away already.
  co_await unpublish(publication.sid);
  throw MediaError("publishing was forbidden meanwhile", MediaProblem::notAllowed);
}

void Sending::follow(Held& held, const std::shared_ptr<FfiLocalTrack>& track) {
  const auto here = [weak = weak_from_this(), track = std::weak_ptr(track)](auto act) {
    return [weak, track, act](bool value) {
      const auto self = weak.lock();
      Publication* const publication = self ? self->publicationWith(track.lock()) : nullptr;
      if (publication) act(*self, *publication, value);
    };
  };
  held.end = track->ended().listen(here([](Sending& self, const Publication& one, bool) {
    kit::spawn(self.unpublish(one.sid), QStringLiteral("[media] unpublishing"));
  }));
  held.muteChoices =
      track->muteChoices().listen(here([](Sending& self, Publication& one, bool muted) {
        self.held_[one.sid].muteChosen = std::chrono::steady_clock::now();
        self.mirror_->setMuted(self.mirror_->local, one, muted);
      }));
  held.muteChanges = track->muteSignal().changes().listen(here(
      [](Sending& self, const Publication& one, bool) { ++self.held_[one.sid].unconfirmedMutes; }));
}

Publication* Sending::publicationWith(const std::shared_ptr<LocalTrack>& track) {
  auto& all = mirror_->local.publications;
  const auto found = std::ranges::find(all, track, &Publication::track);
  return found == all.end() ? nullptr : &*found;
}

kit::Task<> Sending::unpublish(QString sid) {
  const auto self = shared_from_this();
  const Publication* const publication = findPublication(mirror_->local, sid);
  if (!publication) co_return;
  // Whoever wants to send while the library still takes it down publishes anew.
  const auto track = std::static_pointer_cast<FfiLocalTrack>(publication->track);
  forget(sid, false);
  co_await track->endSending();
  if (!mirror_->isOver()) withdraw(sid);
  platform::giveMemoryBack();
}

// Either it is gone after that, or the library is publishing it anew just now: see republished().
// Nobody waits for an answer: during an outage the library gives none.
void Sending::withdraw(const QString& sid) {
  pb::FfiRequest request;
  auto* const unpublish = request.mutable_unpublish_track();
  unpublish->set_local_participant_handle(participant_.id());
  unpublish->set_track_sid(sid.toStdString());
  unpublish->set_stop_on_unpublish(true);
  Library::instance().request(request);
}

void Sending::forget(const QString& sid, bool isLost) {
  if (!std::erase_if(mirror_->local.publications,
                     [&](const Publication& one) { return one.sid == sid; }))
    return;
  held_.erase(sid);
  mirror_->tell(event::LocalTrackUnpublished{sid, isLost});
}

void Sending::endForbidden() {
  for (const auto source : {TrackSource::camera, TrackSource::microphone, TrackSource::screenShare,
                            TrackSource::screenShareAudio, TrackSource::unknown}) {
    if (mirror_->local.permissions.allows(source)) continue;
    ++withdrawals_[source];
    for (const Publication& one : std::vector(mirror_->local.publications))
      if (one.source == source)
        kit::spawn(unpublish(one.sid), QStringLiteral("[media] ending what is forbidden"));
  }
}

void Sending::holdBack(bool held) {
  isHeldBack_ = held;
  for (const Publication& one : mirror_->local.publications)
    std::static_pointer_cast<FfiLocalTrack>(one.track)->holdBack(held);
}

void Sending::followMute(Publication& publication, bool muted) {
  // Late echoes of the user's own quick choices must not undo the last of them.
  Held& held = held_[publication.sid];
  if (held.unconfirmedMutes > 0) {
    --held.unconfirmedMutes;
    return;
  }
  held.muteChosen.reset();
  std::static_pointer_cast<FfiLocalTrack>(publication.track)->followServerMute(muted);
  mirror_->setMuted(mirror_->local, publication, muted);
}

kit::Task<> Sending::sendData(QByteArray data, DataOptions options) {
  const auto self = shared_from_this();
  if (mirror_->isOver()) throw MediaError("the media room is closed");
  pb::FfiRequest request;
  auto* const packet = request.mutable_publish_data();
  packet->set_local_participant_handle(participant_.id());
  packet->set_data_ptr(reinterpret_cast<uint64_t>(data.constData()));
  packet->set_data_len(data.size());
  packet->set_reliable(options.reliable);
  packet->set_topic(options.topic.toStdString());
  for (const QString& identity : options.destinations)
    packet->add_destination_identities(identity.toStdString());
  const Event answer = co_await Library::instance().call(std::move(request));
  check(answer->publish_data());
}

// --- After a lost connection ---

void Sending::connectionLost() {
  lost_ = std::chrono::steady_clock::now();
  for (const Publication& one : mirror_->local.publications) held_[one.sid].outdated = true;
}

bool Sending::republished(const QString& formerSid, const QString& sid) {
  Publication* const publication = findPublication(mirror_->local, formerSid);
  if (!publication) {
    withdraw(sid);
    return false;
  }
  publication->sid = sid;
  if (auto held = held_.extract(formerSid)) {
    held.key() = sid;
    held.mapped().outdated = false;
    held_.insert(std::move(held));
  }
  return true;
}

// The library only mentions them in its log. Should it hold one all the same, that would stay in
// the room beside the next.
void Sending::forgetLost() {
  for (const Publication& one : std::vector(mirror_->local.publications)) {
    if (!held_[one.sid].outdated) continue;
    withdraw(one.sid);
    forget(one.sid, true);
  }
}

// The library tells changes only: to repeat one it has to tell the opposite first, and nobody may
// read for a moment that a muted person is heard. So what is muted leaves the room, and comes back
// when it is turned on.
void Sending::repeatMutes(const SignalReader& told) {
  for (const Publication& one : std::vector(mirror_->local.publications)) {
    const Held& held = held_[one.sid];
    const bool justChosen = held.muteChosen && *held.muteChosen >= lost_ - maybeLost;
    if (one.muted && justChosen)
      kit::spawn(unpublish(one.sid), QStringLiteral("[media] withdrawing what is muted"));
    else if (justChosen)
      std::static_pointer_cast<FfiLocalTrack>(one.track)->muteSignal().tellAgain();
    else if (!one.muted && told.isMuted(one.sid))
      // By a host, and the library has not heard it either.
      kit::spawn(std::static_pointer_cast<LocalTrack>(one.track)->setMuted(true),
                 QStringLiteral("[media] muting as the room has it"));
  }
}

void Sending::close() {
  held_.clear();
  participant_ = Handle();
}

}  // namespace media::ffi
