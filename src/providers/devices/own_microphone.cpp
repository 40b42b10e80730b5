#include "providers/devices/own_microphone.h"

#include <numeric>

#include "kit/state/basics.h"
#include "providers/devices/device_providers.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

OwnMicrophone::OwnMicrophone(kit::Ref ref)
    : OwnDevice(std::move(ref), media::TrackSource::microphone) {}

DeviceSetup OwnMicrophone::setup() const {
  return {ref_.read(preMeetingPreferencesProvider).micDeviceId,
          ref_.read(explicitDeviceChoiceProvider).mic,
          static_cast<int>(ref_.read(micModeProvider))};
}

void OwnMicrophone::setUp(const DeviceSetup& next) {
  auto preferences = ref_.read(preMeetingPreferencesProvider);
  preferences.micDeviceId = next.device;
  ref_.set(preMeetingPreferencesProvider, preferences);
  auto pinned = ref_.read(explicitDeviceChoiceProvider);
  pinned.mic = next.pinned;
  ref_.set(explicitDeviceChoiceProvider, pinned);
  ref_.set(micModeProvider, static_cast<MicMode>(next.manner));
}

kit::Task<OwnDevice::Track> OwnMicrophone::open() {
  const auto kept = shared_from_this();
  const bool clean = ref_.read(micModeProvider) == MicMode::noiseRemoval;
  media::MicrophoneOptions options{
      .deviceId = ref_.read(preMeetingPreferencesProvider).micDeviceId.value_or(QString()),
      .noiseSuppression = clean,
      .echoCancellation = clean,
      .autoGainControl = clean,
      .highPassFilter = clean};
  const auto client = ref_.read(services::mediaClientProvider);
  // The system's mute was for the chosen one.
  const bool hasAnother =
      !isInside() && !options.deviceId.isEmpty() && !ref_.read(microphoneMutedProvider);
  try {
    co_return co_await openPatiently(client, options);
  } catch (const std::exception&) {
    if (!hasAnother) throw;
  }
  kit::logWarning(uR"(microphone "%1" would not open — falling back to the system default)"_s.arg(
      options.deviceId));
  options.deviceId.clear();
  co_return co_await openPatiently(client, options);
}

kit::Task<OwnDevice::Track> OwnMicrophone::openPatiently(std::shared_ptr<media::MediaClient> client,
                                                         media::MicrophoneOptions options) {
  const auto kept = shared_from_this();
  if (!isInside()) {
    try {
      co_return co_await client->openMicrophone(options);
    } catch (const std::exception&) {
      kit::logWarning(u"[devices] a device for the meeting did not open: "_s +
                      kit::currentErrorText());
    }
    co_await kit::sleep(*clock_, 400ms);
  }
  co_return co_await client->openMicrophone(options);
}

kit::Task<media::Publication> OwnMicrophone::publish(Track track) {
  return service_->publishMicrophoneTrack(std::move(track));
}

void OwnMicrophone::tellLost() {
  kit::logError(u"the microphone could not be brought back"_s);
  kit::happened(ref_, micRepairFailedProvider);
}

// --- Looking after it ---

void OwnMicrophone::watch(const Track& track) {
  if (track && track == watched_.lock()) return;
  watched_ = track;
  bytesSent_.reset();
  sameSince_ = 0;
  if (track) {
    looks_ = clock_->every(
        5s, [this] { kit::spawn(look(), u"[devices] looking after the microphone"_s); });
  } else {
    looks_.cancel();
    help_ = Help::notNeeded;
  }
}

// It counts that it sends something, not how loud that is: the room may be quiet, and many
// microphones have a switch.
kit::Task<> OwnMicrophone::look() {
  const auto kept = shared_from_this();
  const Track track = watched_.lock();
  if (!track) co_return;
  std::vector<media::SentStream> sent;
  try {
    sent = co_await track->statistics();
  } catch (const std::exception&) {
    kit::logDebug(u"microphone send stats unavailable: "_s + kit::currentErrorText());
  }
  if (track != watched_.lock()) co_return;
  if (sent.empty()) co_return bytesSent_.reset();
  const auto bytes = std::accumulate(
      sent.begin(), sent.end(), quint64(0),
      [](quint64 sum, const media::SentStream& stream) { return sum + stream.bytesSent; });
  const auto before = std::exchange(bytesSent_, bytes);
  if (!before) co_return;
  sameSince_ = bytes == *before ? sameSince_ + 1 : 0;
  if (sameSince_ == 0) help_ = Help::notNeeded;
  if (sameSince_ == 2) co_await sendsNothing();
}

kit::Task<> OwnMicrophone::sendsNothing() {
  const auto kept = shared_from_this();
  sameSince_ = 0;
  if (help_ == Help::notNeeded) {
    help_ = Help::opened;
    kit::logWarning(u"local microphone capture looks dead — opening it anew"_s);
    co_await openAnew();
  } else if (help_ == Help::opened) {
    help_ = Help::asked;
    kit::logError(u"the microphone brings no sound, also after it was opened anew"_s);
    kit::happened(ref_, micSilentProvider);
  }
}

}  // namespace providers
