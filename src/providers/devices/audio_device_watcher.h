// Keeps a meeting, and the preview before it, on working devices: says when a chosen one has
// vanished, moves to the best one left, and goes back to the chosen one when it returns.
#pragma once

#include "providers/devices/device_providers.h"
#include "providers/devices/device_switching.h"

namespace providers {

class AudioDeviceWatcher final : public RoomCompanion,
                                 public std::enable_shared_from_this<AudioDeviceWatcher> {
 public:
  explicit AudioDeviceWatcher(kit::Ref ref)
      : ref_(std::move(ref)),
        control_(ref_.read(localMediaControlProvider)),
        switching_(ref_.read(deviceSwitchingProvider)) {}

  kit::Task<> entered() override;
  void ended() override { changes_.cancel(); }

  // Follows what is plugged in now. Changes during a pass lead to one more.
  kit::Task<> refresh();

 private:
  using Choice = std::optional<QString>;

  kit::Task<> pass();
  void reportVanished(const services::DeviceLists& before);
  Choice nextOutput() const;
  Choice nextMicrophone() const;

  kit::Ref ref_;
  std::shared_ptr<LocalMediaControl> control_;
  std::shared_ptr<DeviceSwitching> switching_;
  kit::Subscription changes_;
  services::DeviceLists devices_;
  bool refreshing_ = false;
  bool again_ = false;
};

extern const kit::Provider<std::shared_ptr<AudioDeviceWatcher>> audioDeviceWatcherProvider;

}  // namespace providers
