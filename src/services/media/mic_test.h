// Trying out a microphone and a loudspeaker outside of a meeting.
#pragma once

#include "kit/state/notifier.h"
#include "services/media/level_meter.h"
#include "services/media/media_client_provider.h"

namespace services {

struct MicTestState {
  bool running = false;
  bool unavailable = false;       // the last test heard nothing at all
  LevelMeter::Levels bandLevels;  // empty while no microphone is open
  friend bool operator==(const MicTestState&, const MicTestState&) = default;
};

// Opens one microphone at a time. A test closes it after a quarter of a minute.
class MicTestController : public kit::Notifier<MicTestState> {
 public:
  // No device means the system's default.
  using DeviceId = std::optional<QString>;

  void start(DeviceId device);
  // Shows the levels until it is stopped.
  void listen(DeviceId device);
  void stop();
  void toggle(DeviceId device);
  // While the test runs.
  void switchDevice(DeviceId device);

 protected:
  MicTestState build() override;

 private:
  struct Session;
  struct Wish {
    DeviceId device;
    bool isTest = true;
    friend bool operator==(const Wish&, const Wish&) = default;
  };

  void open(Wish wish);
  bool wantsSession() const { return alive() && state().running; }
  kit::Task<> reconcile();
  kit::Task<std::shared_ptr<Session>> openSession(Wish wish);
  void follow(const std::shared_ptr<Session>& session);
  void hear(LevelMeter::Levels levels);
  void close();
  void change(const std::function<void(MicTestState&)>& edit);

  Wish wanted_;
  std::shared_ptr<Session> session_;
  bool reconciling_ = false;
};

extern const kit::NotifierProvider<MicTestController> micTestProvider;

// Plays a short sound on this output, or on the present one when it cannot be used. An empty id
// means the present one.
using PlaySpeakerTest = std::function<kit::Task<>(QString outputId)>;
extern const kit::Provider<PlaySpeakerTest> playSpeakerTestProvider;

}  // namespace services
