#include "media/ffi/receiving.h"

#include <algorithm>

#include "media/capture/audio_output.h"
#include "media/ffi/convert.h"
#include "media/ffi/tracks.h"

namespace media::ffi {
namespace {

using namespace std::chrono_literals;

constexpr auto afterUnsubscribing = 500ms;
// A track that has not come by then does not come.
constexpr auto subscribingTakes = 4s;
// Until it is told that somebody has gone.
constexpr auto newsTake = 1min;
// Whatever somebody offers is decoded by all the others. Nobody has so many devices.
constexpr size_t mostOfOnePerson = 16;
constexpr int largest = 1 << 14;  // of the sizes in which a video may come

}  // namespace

Publication* Receiving::find(const QString& sid) {
  return held_.contains(sid) ? mirror_->remotePublication(sid) : nullptr;
}

// --- What is there ---

bool Receiving::add(Participant& participant, const pb::OwnedTrackPublication& publication) {
  Handle handle(publication.handle());
  Publication added = publicationOf(publication.info());
  std::erase_if(participant.publications,
                [&](const Publication& one) { return one.sid == added.sid; });
  if (participant.publications.size() >= mostOfOnePerson) return false;
  held_[added.sid] = {.publication = std::move(handle)};
  participant.publications.push_back(std::move(added));
  return true;
}

void Receiving::forget(const Participant& gone) {
  for (const Publication& publication : gone.publications) held_.erase(publication.sid);
}

void Receiving::close() {
  held_.clear();
  for (Participant& one : mirror_->remotes)
    for (Publication& publication : one.publications) publication.track.reset();
}

// --- Subscribing ---

void Receiving::setSubscribed(const QString& sid, bool subscribed) {
  Publication* const publication = find(sid);
  if (!publication || publication->subscribed == subscribed) return;
  publication->subscribed = subscribed;
  settle(*publication);
}

// The newest wish is asked for once the library has done with the former one.
void Receiving::settle(const Publication& publication) {
  const Held& held = held_[publication.sid];
  const bool isAwaited =
      held.isPending && std::chrono::steady_clock::now() - held.changed < subscribingTakes;
  if (!isAwaited && held.asked != publication.subscribed) ask(publication);
}

void Receiving::ask(const Publication& publication) {
  Held& held = held_[publication.sid];
  held.asked = publication.subscribed;
  held.isPending = true;
  held.changed = std::chrono::steady_clock::now();
  // The library tells the end of a track only where there was one.
  if (!publication.subscribed && !publication.track) settleLater(publication.sid);
  pb::FfiRequest request;
  request.mutable_set_subscribed()->set_publication_handle(held.publication.id());
  request.mutable_set_subscribed()->set_subscribe(publication.subscribed);
  Library::instance().request(request);
}

void Receiving::askAgain() {
  for (const Participant& one : mirror_->remotes)
    for (const Publication& publication : one.publications)
      if (publication.subscribed && !publication.track) ask(publication);
}

void Receiving::attach(const pb::TrackSubscribed& event) {
  const QString sid = text(event.track().info().sid());
  Publication* const publication = find(sid);
  const auto track = std::make_shared<FfiRemoteTrack>(
      event.track(), publication ? publication->source : TrackSource::unknown);
  if (!publication) return;
  Held& held = held_[sid];
  held.isPending = false;
  held.changed = std::chrono::steady_clock::now();
  if (!publication->subscribed) return settle(*publication);
  publication->track = track;
  if (track->kind() == TrackKind::audio && output_) held.playing = output_->play(track->sound());
  mirror_->tell(event::TrackSubscribed{text(event.participant_identity()), sid});
}

void Receiving::giveUp(const pb::TrackSubscriptionFailed& event) {
  const QString sid = text(event.track_sid());
  if (Publication* const publication = find(sid)) {
    publication->subscribed = false;
    held_[sid].asked = held_[sid].isPending = false;
  }
  mirror_->tell(
      event::TrackSubscriptionFailed{text(event.participant_identity()), sid, text(event.error())});
}

void Receiving::detach(const pb::TrackUnsubscribed& event) {
  const QString sid = text(event.track_sid());
  if (Publication* const publication = find(sid)) {
    Held& held = held_[sid];
    held.playing.end();
    publication->track.reset();
    // Wanted again meanwhile, unless the server has ended it by itself.
    if (held.asked) publication->subscribed = false;
    held.asked = false;
    settleLater(sid);
  }
  keepNewOnesOn();
  mirror_->tell(event::TrackUnsubscribed{text(event.participant_identity()), sid});
}

// The library switches off what has ended. Where many come and go at once the server has given its
// place to another track by then, and that one would stay black. Only to new ones: each costs time.
void Receiving::keepNewOnesOn() {
  const auto now = std::chrono::steady_clock::now();
  for (const auto& [sid, held] : held_) {
    const Publication* const one = now - held.changed < newsTake ? find(sid) : nullptr;
    if (one && one->track) one->track->setEnabled(one->track->isEnabled());
  }
}

// The library still waits for its pictures, and would take those of the next track for them.
void Receiving::refuse(const QString& sid) {
  Publication* const publication = find(sid);
  if (!publication) return;
  publication->refused = true;
  setSubscribed(sid, false);
}

// The server is still taking the track down: coming back at once it would go down with it.
void Receiving::settleLater(const QString& sid) {
  held_[sid].isPending = true;
  held_[sid].changed = std::chrono::steady_clock::now();
  QTimer::singleShot(afterUnsubscribing, &later_, [this, sid] { unsubscribed(sid); });
}

void Receiving::unsubscribed(const QString& sid) {
  const Publication* const publication = find(sid);
  if (!publication || held_[sid].asked) return;
  held_[sid].isPending = false;
  settle(*publication);
}

// --- What of a video comes ---

// With a size the server is told whether the track is on, too. The library's own way to pause one
// ends the program if the track goes at that moment.
void Receiving::setShown(const QString& sid, std::optional<QSize> size) {
  const Publication* const publication = find(sid);
  if (!publication || !publication->track) return;
  publication->track->setEnabled(size.has_value());
  const bool isBest = !size || size->isEmpty();
  pb::FfiRequest request;
  auto* const choice = request.mutable_update_remote_track_publication_dimension();
  choice->set_track_publication_handle(held_[sid].publication.id());
  choice->set_width(isBest ? largest : size->width());
  choice->set_height(isBest ? largest : size->height());
  Library::instance().request(request);
}

}  // namespace media::ffi
