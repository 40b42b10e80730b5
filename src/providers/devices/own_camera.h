// The user's camera in a meeting. One that shows nothing is opened in a smaller size.
#pragma once

#include "providers/devices/own_device.h"
#include "services/media/camera_watchdog.h"

namespace providers {

class OwnCamera final : public OwnDevice {
 public:
  explicit OwnCamera(kit::Ref ref);

  // The next one gets its chance in full size.
  void expectFullSize() { isSmall_ = false; }

 private:
  DeviceSetup setup() const override;
  void setUp(const DeviceSetup& next) override;
  kit::Task<Track> open() override;
  kit::Task<media::Publication> publish(Track track) override;
  void watch(const Track& track) override;
  void tellLost() override;
  void showsNothing(bool hasShown);

  services::CameraWatchdog watchdog_;
  bool isSmall_ = false;
};

}  // namespace providers
