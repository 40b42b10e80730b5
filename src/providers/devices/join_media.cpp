#include "providers/devices/join_media.h"

#include "kit/state/basics.h"
#include "providers/joining/pre_meeting_preferences.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// How long a device may hold up a meeting that is open otherwise.
constexpr auto openingLimit = 5s;

kit::Task<services::LocalTracks::Track> ready(services::LocalTracks::Track track,
                                              kit::Generation::Token join) {
  if (!join.current()) throw media::MediaError("the meeting was left meanwhile");
  co_return track;
}

}  // namespace

JoinMedia::JoinMedia(kit::Ref ref)
    : ref_(std::move(ref)),
      clock_(ref_.read(kit::clockProvider)),
      control_(ref_.read(localMediaControlProvider)),
      tracks_(ref_.read(services::localTracksProvider)) {}

// --- Opening ---

void JoinMedia::joining() {
  const auto wanted = ref_.read(preMeetingPreferencesProvider);
  control_->beginJoin({wanted.cameraEnabled, wanted.micEnabled});
  if (wanted.cameraEnabled) camera_ = begin({control_->cameraOpener()});
  if (!wanted.micEnabled) return;
  mode_ = ref_.read(micModeProvider);
  std::vector<Open> choices{control_->microphoneOpener(mode_)};
  if (wanted.micDeviceId) choices.push_back(control_->defaultMicrophoneOpener(mode_));
  microphone_ = begin(std::move(choices));
}

kit::Completer<JoinMedia::Track> JoinMedia::begin(std::vector<Open> choices) {
  const kit::Completer<Track> opened;
  prepare(clock_, std::move(choices), opened).detach();
  return opened;
}

kit::Task<> JoinMedia::prepare(std::shared_ptr<kit::Clock> clock, std::vector<Open> choices,
                               kit::Completer<Track> opened) {
  Track track;
  for (const Open& choice : choices)
    if (!track) track = co_await openWithRetry(clock, choice);
  opened.complete(track);
}

kit::Task<JoinMedia::Track> JoinMedia::openWithRetry(std::shared_ptr<kit::Clock> clock, Open open) {
  // The page before may still be closing the device.
  for (const auto pause : {400ms, 0ms}) {
    try {
      co_return co_await open();
    } catch (const std::exception&) {
      kit::logWarning(u"[devices] a device for the meeting did not open: "_s +
                      kit::currentErrorText());
    }
    if (pause > 0ms) co_await kit::sleep(*clock, pause);
  }
  co_return nullptr;
}

// --- Publishing ---

// Who is open already is there from the first moment on; nobody waits for the others.
kit::Task<> JoinMedia::connected(std::shared_ptr<media::MediaRoom>) {
  const auto kept = shared_from_this();
  const auto isSlow = [](const Prepared& prepared) { return prepared && !prepared->done(); };
  std::vector<kit::Task<>> open;
  if (!isSlow(camera_)) open.push_back(bring(Source::camera, camera_));
  if (!isSlow(microphone_)) open.push_back(bring(Source::microphone, microphone_));
  for (auto& one : open) co_await one;
}

kit::Task<> JoinMedia::entered() {
  const auto kept = shared_from_this();
  std::vector<kit::Task<>> slow;
  if (camera_) slow.push_back(bring(Source::camera, camera_));
  if (microphone_) slow.push_back(bring(Source::microphone, microphone_));
  for (auto& one : slow) co_await one;
}

kit::Task<> JoinMedia::bring(Source source, Prepared& prepared) {
  const auto kept = shared_from_this();
  const auto join = joins_.current();
  co_await publish(source, std::exchange(prepared, std::nullopt));
  if (join.current()) control_->endJoin(source);
}

kit::Task<> JoinMedia::publish(Source source, Prepared prepared) {
  const auto kept = shared_from_this();
  const auto join = joins_.current();
  Track track;
  if (prepared) track = co_await arrivalOf(*prepared);
  if (!join.current() || !control_->takeWish(source)) {
    if (track) track->stop();
    co_return;
  }
  try {
    if (track)
      co_await publishTrack(source, track);
    else if (prepared)
      control_->setWish(source, false);
    else if (source == Source::camera)  // turned on since the join began
      co_await control_->setCameraEnabled(true);
    else
      co_await control_->setMicrophoneEnabled(true);
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] joining without a device: "_s + kit::currentErrorText());
    if (track) track->stop();
    if (join.current()) control_->setWish(source, false);
  }
}

// Null when the device did not open in time; what comes later is closed.
kit::Task<JoinMedia::Track> JoinMedia::arrivalOf(kit::Completer<Track> opened) {
  const auto wait = [](kit::Completer<Track> opened) -> kit::Task<Track> {
    co_return co_await opened;
  };
  try {
    co_return co_await kit::withTimeout(*clock_, openingLimit, wait(opened));
  } catch (const kit::TimedOut&) {
    kit::logWarning(u"[devices] a device does not answer, joining without it"_s);
  }
  discard(opened).detach();
  co_return nullptr;
}

kit::Task<> JoinMedia::publishTrack(Source source, Track track) {
  const auto kept = shared_from_this();
  const auto join = joins_.current();
  const Open given = [track, join] { return ready(track, join); };
  const auto operation = [this, source, given] { return tracks_->publish(source, given, false); };
  if (source == Source::camera) {
    co_await control_->runCameraOp(operation);
  } else {
    control_->setAppliedMode(mode_);
    co_await control_->runMicOp(operation);
  }
}

void JoinMedia::ended() {
  joins_.next();
  for (Prepared* const prepared : {&camera_, &microphone_})
    if (const auto opened = std::exchange(*prepared, std::nullopt)) discard(*opened).detach();
}

kit::Task<> JoinMedia::discard(kit::Completer<Track> opened) {
  const Track track = co_await opened;
  if (track) track->stop();
}

const kit::Provider<std::shared_ptr<JoinMedia>> joinMediaProvider{
    "joinMedia", [](kit::Ref ref) { return std::make_shared<JoinMedia>(std::move(ref)); }};

}  // namespace providers
