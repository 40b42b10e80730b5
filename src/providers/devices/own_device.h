// The user's camera or his microphone in a meeting.
//
// Whether he wants it on stands in the PreMeetingPreferences. Everything else follows from that:
// settle() compares it with what the room holds, after everything that happens, and nothing else
// publishes, mutes or repairs. So nobody is heard or seen who has not asked for it since he was
// last switched off.
#pragma once

#include "kit/tasks.h"
#include "providers/devices/room_media_values.h"
#include "services/media/device_service.h"
#include "services/media/local_tracks.h"

namespace providers {

// How a device is opened.
struct DeviceSetup {
  std::optional<QString> device;  // none: the system's own choice
  std::optional<QString> pinned;  // what the user chose himself
  int manner = 0;                 // whatever else makes a difference
  friend bool operator==(const DeviceSetup&, const DeviceSetup&) = default;
};

class OwnDevice : public std::enable_shared_from_this<OwnDevice> {
 public:
  using Track = services::LocalTracks::Track;

  virtual ~OwnDevice() = default;

  // By the user's own hand. Turning on ends when the device is on, and fails when it does not open,
  // and with NotAllowed where the media server forbids it. On the way into a room it is only
  // wanted.
  kit::Task<> turn(bool on);
  // Turned off by anybody or anything else.
  void overrule();
  // Takes the place of the present one, on or muted as that is; while there is none it is only
  // chosen. Where it does not open, the former one goes on and stays chosen.
  kit::Task<> choose(std::optional<QString> device, bool isExplicit);
  // Does what there is to do now, and fails with what fails.
  kit::Task<> settle();
  // What has gone may be there again.
  void lookAgain();
  // After the computer has slept.
  kit::Task<> restart();

  // The room is on its way, and what is wanted there opens already.
  void join();
  // The room stands. Nobody waits for a device that is still on its way there.
  void enter();
  void happened(const media::RoomEvent& event);
  void leave();

 protected:
  OwnDevice(kit::Ref ref, media::TrackSource source);

  // --- What differs between a camera and a microphone ---

  virtual DeviceSetup setup() const = 0;
  virtual void setUp(const DeviceSetup& next) = 0;
  virtual kit::Task<Track> open() = 0;
  virtual kit::Task<media::Publication> publish(Track track) = 0;
  // It is on the air and should be looked after; null: not any more.
  virtual void watch(const Track& track) = 0;
  // It was on, and could not be brought back.
  virtual void tellLost() = 0;
  int repairs_ = 1;  // how often that is tried

  // --- For looking after it ---

  bool isInside() const { return place_ == Place::inside; }
  // Whether these name one device: none is the system's own choice.
  bool isSame(const QString& one, const QString& other) const;
  // What the room has; null when nothing.
  Track track() const { return isInside() ? tracks_->track(source_) : nullptr; }
  kit::Task<> openAnew();
  void giveUp();

  const kit::Ref ref_;
  const std::shared_ptr<kit::Clock> clock_;
  const std::shared_ptr<services::LiveKitService> service_;

 private:
  // The former room can still be there while the next one is on its way.
  enum class Place { outside, joining, inside };
  using Step = kit::Task<> (OwnDevice::*)();
  struct Opened {
    Track track;
    DeviceSetup setup;
  };

  bool isWanted() const;
  bool isNew() const { return isWanted() && !wasOn_; }
  bool isAllowed() const { return !isInside() || tracks_->isAllowed(source_); }
  void want(bool on);
  void beginAnew();
  void tell();

  services::Devices known() const;
  Step next() const;
  bool isOutdated(const media::LocalTrack& present) const;
  bool isSending() const;
  kit::Task<> work();
  kit::Task<> openDevice();
  kit::Task<> bringIntoRoom();
  kit::Task<> unmute();
  void hush();
  void settleAlone();

  void failed(const DeviceSetup& tried, std::exception_ptr failure);
  bool takeFormer();
  void tryLater(kit::Duration pause);

  const media::TrackSource source_;
  const std::shared_ptr<services::LocalTracks> tracks_;

  Place place_ = Place::outside;
  bool wasOn_ = false;  // since it was wanted, or the room joined
  int failures_ = 0;
  std::optional<kit::Timer> pause_;    // before the next try
  std::optional<Opened> opened_;       // for the room, and not there yet
  std::optional<DeviceSetup> inRoom_;  // how the one was opened that the room got last
  // What a muted one was before the program chose by itself. It takes over again where that does
  // not open.
  std::optional<DeviceSetup> former_;
  bool comes_ = false;  // another one belongs there, and be it muted

  kit::SingleFlight<void> work_;
  kit::Generation meetings_;
  kit::Generation steps_;  // what one brings after its time is thrown away
};

}  // namespace providers
