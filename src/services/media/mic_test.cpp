#include "services/media/mic_test.h"

#include <QCoreApplication>

#include "kit/state/basics.h"
#include "services/sounds/ui_sound_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {

// An open microphone.
struct MicTestController::Session {
  Wish wish;
  std::shared_ptr<media::LocalTrack> track;
  kit::Timer silence;
  kit::Timer end;
  media::Tap sound;

  ~Session() {
    sound.end();
    if (track) track->stop();
  }
};

MicTestState MicTestController::build() {
  ref().onDispose([this] { session_.reset(); });
  return {};
}

void MicTestController::change(const std::function<void(MicTestState&)>& edit) {
  if (!alive()) return;
  auto next = state();
  edit(next);
  setState(std::move(next));
}

void MicTestController::start(DeviceId device) { open({std::move(device), true}); }
void MicTestController::listen(DeviceId device) { open({std::move(device), false}); }

void MicTestController::open(Wish wish) {
  wanted_ = std::move(wish);
  change([](MicTestState& next) {
    next.running = true;
    next.unavailable = false;
  });
  reconcile().detach();
}

void MicTestController::stop() {
  change([](MicTestState& next) { next.running = false; });
  reconcile().detach();
}

void MicTestController::toggle(DeviceId device) {
  state().running ? stop() : start(std::move(device));
}

void MicTestController::switchDevice(DeviceId device) {
  if (!wantsSession() || device == wanted_.device) return;
  wanted_.device = std::move(device);
  reconcile().detach();
}

// The only place that opens and closes microphones, so there is never a second one.
kit::Task<> MicTestController::reconcile() {
  if (std::exchange(reconciling_, true)) co_return;
  const auto kept = self();
  while (wantsSession() ? !session_ || session_->wish != wanted_ : session_ != nullptr) {
    if (session_) {
      close();
      continue;
    }
    try {
      session_ = co_await openSession(wanted_);
    } catch (const std::exception&) {
      kit::logWarning(u"Mic test: could not open the microphone — "_s + kit::currentErrorText());
      change([](MicTestState& next) { next.running = false; });
      continue;
    }
    if (wantsSession()) follow(session_);
  }
  reconciling_ = false;
}

kit::Task<std::shared_ptr<MicTestController::Session>> MicTestController::openSession(Wish wish) {
  const media::MicrophoneOptions options{.deviceId = wish.device.value_or(QString()),
                                         .highPassFilter = false};
  const auto client = ref().read(mediaClientProvider);
  const auto session = std::make_shared<Session>();
  session->wish = wish;
  session->track = co_await client->openMicrophone(options);
  co_return session;
}

void MicTestController::follow(const std::shared_ptr<Session>& session) {
  const auto clock = ref().read(kit::clockProvider);
  if (session->wish.isTest) {
    session->silence = clock->after(2s, [this] {
      change([](MicTestState& next) { next.unavailable = true; });
      stop();
    });
    session->end = clock->after(15s, [this] { stop(); });
  }
  // The sound arrives on a thread of its own, which must not be the one to end the session.
  const auto listen = [meter = std::make_shared<LevelMeter>(), session = std::weak_ptr(session),
                       owner = std::weak_ptr(self()), this](const media::AudioFrame& frame) {
    const auto levels = meter->hear(frame);
    if (levels.empty()) return;
    QMetaObject::invokeMethod(qApp, [=, this] {
      const auto kept = owner.lock();
      if (kept && !session.expired() && session.lock() == session_) hear(levels);
    });
  };
  session->sound = session->track->sound().listen(listen);
}

void MicTestController::hear(LevelMeter::Levels levels) {
  session_->silence.cancel();
  change([&](MicTestState& next) { next.bandLevels = std::move(levels); });
}

void MicTestController::close() {
  session_.reset();
  change([](MicTestState& next) { next.bandLevels.clear(); });
}

namespace {

kit::Task<> testSpeaker(kit::Ref ref, QString outputId) {
  const auto sounds = ref.read(uiSoundServiceProvider);
  if (!outputId.isEmpty()) {
    const auto client = ref.read(mediaClientProvider);
    try {
      co_await client->selectAudioOutput(outputId);
    } catch (const std::exception&) {
      kit::logDebug(u"Speaker test: staying with the present output — "_s +
                    kit::currentErrorText());
    }
  }
  co_await sounds->playNotification();
}

}  // namespace

const kit::Provider<PlaySpeakerTest> playSpeakerTestProvider{
    "playSpeakerTest", [](kit::Ref ref) {
      return [ref](QString outputId) { return testSpeaker(ref, std::move(outputId)); };
    }};
const kit::NotifierProvider<MicTestController> micTestProvider{"micTest", kit::Keep::whileUsed};

}  // namespace services
