// Notices a microphone that is on but sends nothing, and brings it back, or says that it cannot.
#pragma once

#include <atomic>

#include "providers/devices/device_switching.h"

namespace providers {

class MicrophoneHealth final : public RoomCompanion,
                               public std::enable_shared_from_this<MicrophoneHealth> {
 public:
  explicit MicrophoneHealth(kit::Ref ref);

  // After the computer has slept.
  kit::Task<> recoverAudioAfterResume();

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  void check();
  kit::Task<> probe();
  void note(bool looksBroken, const QString& reason);
  bool needsRepair() const;
  kit::Task<> repair();
  kit::Task<> republish();
  kit::Task<> restart();
  bool bringsNothing();

  kit::Ref ref_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<services::LocalTracks> tracks_;
  std::shared_ptr<LocalMediaControl> control_;
  std::shared_ptr<DeviceSwitching> switching_;

  // A microphone after a repair. It counts that it brings something, not how loud that is: the room
  // may be quiet, and many microphones have a switch.
  struct Trial {
    explicit Trial(std::shared_ptr<media::LocalTrack> microphone);

    std::shared_ptr<media::LocalTrack> track;
    std::shared_ptr<std::atomic<bool>> hasSound = std::make_shared<std::atomic<bool>>(false);
    media::Tap sound;
    int passes = 0;
  };

  // What is known about the microphone of the present room.
  struct Findings {
    bool everPublished = false;
    int brokenPasses = 0;
    std::optional<quint64> bytesSent;  // at the last look
    bool broken = false;
    bool restartFailed = false;
    std::optional<Trial> trial = {};
  };
  Findings found_;
  kit::Generation rooms_;
  kit::Timer timer_;
  bool recovering_ = false;
};

extern const kit::Provider<std::shared_ptr<MicrophoneHealth>> microphoneHealthProvider;

}  // namespace providers
