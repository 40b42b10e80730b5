// Keeps one camera or microphone open for as long as its owner wants one, and changes it when he
// wants another. There is never a second one, and what arrives too late is closed at once.
#pragma once

#include "kit/clock.h"
#include "kit/tasks.h"
#include "media/media_client.h"

namespace ui {

class HeldCapture : public std::enable_shared_from_this<HeldCapture> {
 public:
  using Track = std::shared_ptr<media::LocalTrack>;
  using Device = std::optional<QString>;  // an empty id is the system's default
  struct Owner {
    std::function<Device()> wanted;
    std::function<kit::Task<Track>(QString device)> open;
    std::function<void()> changed;
  };

  HeldCapture(std::shared_ptr<kit::Clock> clock, Owner owner)
      : clock_(std::move(clock)), owner_(std::move(owner)) {}

  // Something has changed that `wanted` looks at.
  void update();
  // For a device that is to be opened otherwise.
  void reopen();
  // The device is no good; it is tried again after another one, or none, was wanted.
  void giveUp();
  // Closes the device; ends when it is free for somebody else. Call it when none is wanted.
  kit::Task<> release();
  // For the owner's end: nothing is opened or told any more.
  void end();

  const Track& track() const { return track_; }
  const Device& device() const { return held_; }
  bool isOpening() const { return opening_.has_value(); }
  bool hasFailed() const { return failed_.has_value(); }

 private:
  kit::Task<> reach();
  void close();

  std::shared_ptr<kit::Clock> clock_;
  Owner owner_;
  bool ended_ = false;
  Track track_;
  Device held_;
  Device failed_;
  std::optional<kit::Completer<>> opening_;
};

}  // namespace ui
