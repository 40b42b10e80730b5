#include "services/media/local_tracks.h"

using namespace Qt::StringLiterals;

namespace services {

const media::Publication* LocalTracks::publication(Source source) const {
  const auto* local = service_->localParticipant();
  return local ? local->publication(source) : nullptr;
}

LocalTracks::Track LocalTracks::track(Source source) const {
  const auto* found = publication(source);
  return found ? std::static_pointer_cast<media::LocalTrack>(found->track) : nullptr;
}

bool LocalTracks::isOn(Source source) const {
  const auto present = track(source);
  return present && !present->isMuted();
}

kit::Task<media::Publication> LocalTracks::send(Source source, Track track) {
  return source == Source::camera
             ? service_->publishCameraTrack(std::move(track), maxCameraBitrate_)
             : service_->publishMicrophoneTrack(std::move(track));
}

kit::Task<> LocalTracks::publish(Source source, Open open, bool muted) {
  const auto kept = shared_from_this();
  const auto room = service_->requireRoom();
  const auto attempt = attempts_[source].next();
  const auto wanted = [&] { return attempt.current() && service_->room() == room; };
  askLeave(source);
  const Track track = co_await open();
  try {
    if (muted) co_await track->setMuted(true);
    if (wanted()) co_await unpublish(source);
    if (!wanted()) throw media::MediaError("the device came too late");
    askLeave(source);
    const auto published = co_await send(source, track);
    if (!attempt.current()) co_await room->unpublish(published.sid);
  } catch (...) {
    track->stop();
    throw;
  }
}

kit::Task<> LocalTracks::unpublish(Source source) {
  const auto kept = shared_from_this();
  const auto room = service_->room();
  if (const auto* present = publication(source)) co_await room->unpublish(present->sid);
}

kit::Task<> LocalTracks::turnOn(Source source, Open open) {
  const auto kept = shared_from_this();
  const auto attempt = attempts_[source].next();
  askLeave(source);
  if (const Track present = track(source)) {
    const auto room = service_->room();
    try {
      co_await present->setMuted(false);
      if (service_->room() != room) co_return present->stop();
      if (!attempt.current()) co_await present->setMuted(true);
      co_return;
    } catch (const std::exception&) {
      if (!attempt.current()) throw;
      kit::logWarning(u"[devices] a device did not come back, opening it anew: "_s +
                      kit::currentErrorText());
    }
  }
  co_await publish(source, std::move(open), false);
}

kit::Task<> LocalTracks::turnOff(Source source) {
  const auto kept = shared_from_this();
  attempts_[source].next();
  const Track present = track(source);
  if (present && !present->isMuted()) co_await present->setMuted(true);
}

bool LocalTracks::isOutOfStep(Source source) const {
  const Track present = track(source);
  return present && (publication(source)->muted != present->isMuted() ||
                     (!present->isMuted() && !present->isEnabled()));
}

kit::Task<> LocalTracks::resendMute(Source source) {
  if (!isOutOfStep(source)) co_return;
  const auto kept = shared_from_this();
  const Track present = track(source);
  const bool muted = present->isMuted();
  if (publication(source)->muted != muted) {
    kit::logWarning(
        u"mic mute state diverged (local=%1, server=%2) — redriving the transition to "
        "resend the signal"_s.arg(muted)
            .arg(!muted));
    present->setEnabled(false);  // nothing is heard on the way there and back
    try {
      co_await present->setMuted(!muted, true);
      co_await present->setMuted(muted);
    } catch (const std::exception&) {
      kit::logWarning(u"reconcileMicMuteSignal: redrive failed: "_s + kit::currentErrorText());
    }
  }
  present->setEnabled(true);
}

const kit::Provider<std::shared_ptr<LocalTracks>> localTracksProvider{
    "localTracks",
    [](kit::Ref ref) { return std::make_shared<LocalTracks>(ref.read(liveKitServiceProvider)); }};

}  // namespace services
