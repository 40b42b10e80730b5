// The user's microphone in a meeting. One that sends nothing is opened anew, once: then only the
// user can help, and is told so.
#pragma once

#include "providers/devices/own_device.h"

namespace providers {

class OwnMicrophone final : public OwnDevice {
 public:
  explicit OwnMicrophone(kit::Ref ref);

 private:
  DeviceSetup setup() const override;
  void setUp(const DeviceSetup& next) override;
  kit::Task<Track> open() override;
  kit::Task<media::Publication> publish(Track track) override;
  void watch(const Track& track) override;
  void tellLost() override;

  // On the way into a meeting the page before may still be closing it.
  kit::Task<Track> openPatiently(std::shared_ptr<media::MediaClient> client,
                                 media::MicrophoneOptions options);
  kit::Task<> look();
  kit::Task<> sendsNothing();

  std::weak_ptr<media::LocalTrack> watched_;
  kit::Timer looks_;
  std::optional<quint64> bytesSent_;  // at the last look
  int sameSince_ = 0;                 // looks
  enum class Help { notNeeded, opened, asked } help_ = Help::notNeeded;
};

}  // namespace providers
