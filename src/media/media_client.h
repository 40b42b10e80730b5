// The media room as the rest of the program sees it: a client that connects rooms and opens
// devices, rooms with participants and their publications, and tracks with pictures or sound.
//
// Everything is called on the application's thread and answers there; only the frames of a track's
// feeds arrive on media threads. Operations fail with MediaError.
#pragma once

#include <memory>
#include <vector>

#include "kit/task.h"
#include "media/feed.h"
#include "media/media_types.h"

namespace media {

class Track {
 public:
  explicit Track(TrackKind kind) : kind_(kind) {}
  virtual ~Track() = default;
  Track(const Track&) = delete;
  Track& operator=(const Track&) = delete;

  TrackKind kind() const { return kind_; }
  Feed<VideoFrame>& pictures() { return pictures_; }
  Feed<AudioFrame>& sound() { return sound_; }

  // A disabled track is silent or black but stays where it is.
  virtual bool isEnabled() const = 0;
  virtual void setEnabled(bool enabled) = 0;

 private:
  const TrackKind kind_;
  Feed<VideoFrame> pictures_;
  Feed<AudioFrame> sound_;
};

class RemoteTrack : public Track {
 public:
  using Track::Track;
  virtual kit::Task<std::optional<ReceivedStream>> statistics() = 0;
};

// A camera, a microphone or a screen that this client captures. It captures from its creation on,
// until it is stopped or destroyed.
class LocalTrack : public Track {
 public:
  using Track::Track;
  virtual QString deviceId() const = 0;

  // Muting tells the room, and closes the device unless the capture shall go on.
  virtual bool isMuted() const = 0;
  virtual kit::Task<> setMuted(bool muted, bool keepCapturing = false) = 0;

  // False once the device was closed or taken away.
  virtual bool isCapturing() const = 0;
  virtual kit::Task<> restart() = 0;
  virtual void stop() = 0;

  // One entry a layer; empty while nothing is sent.
  virtual kit::Task<std::vector<SentStream>> statistics() = 0;
};

class MediaRoom {
 public:
  virtual ~MediaRoom() = default;

  virtual ConnectionState connectionState() const = 0;
  virtual bool isRecording() const = 0;
  virtual const Participant& localParticipant() const = 0;
  virtual const std::vector<Participant>& remoteParticipants() const = 0;
  virtual Feed<RoomEvent>& events() = 0;
  // The newest one that lets the user in here: the server renews it while he is there.
  virtual QString token() const = 0;

  // A track whose device is taken away leaves the room by itself.
  virtual kit::Task<Publication> publish(std::shared_ptr<LocalTrack> track,
                                         PublishOptions options) = 0;
  // Ends the publication and stops its track.
  virtual kit::Task<> unpublish(QString sid) = 0;

  // These act on a remote publication and do nothing when it is gone.
  virtual void setSubscribed(const QString& sid, bool subscribed) = 0;
  // How large a received video is shown, in pixels: the server chooses the layer. With an empty size
  // the best comes. Without one nothing is sent or decoded, and the track comes back at once later.
  virtual void setShown(const QString& sid, std::optional<QSize> size) = 0;

  virtual kit::Task<> sendData(QByteArray data, DataOptions options) = 0;

  // For when this computer's address has changed: the old connection would only be missed much
  // later.
  virtual void reconnect() = 0;
  // The user may still be here: what was held back since JoinedAnew is sent on.
  virtual void confirmReturn() = 0;
  virtual kit::Task<SignsOfLife> signsOfLife() = 0;

  // Leaves the room. No event follows.
  virtual kit::Task<> disconnect() = 0;
};

// The desktop's own question what to share, where programs may not look for themselves.
class ScreenChooser {
 public:
  virtual ~ScreenChooser() = default;
  // The answer can be opened once. None when the user cancelled or the question was taken back.
  virtual kit::Task<std::optional<ScreenSource>> ask() = 0;
  // Takes back an open question, and a choice that was not opened.
  virtual void giveUp() = 0;
};

class MediaClient {
 public:
  virtual ~MediaClient() = default;

  // Why meetings are not possible on this computer; empty when they are.
  virtual QString unavailableReason() const = 0;

  virtual kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token,
                                                        ConnectOptions options) = 0;

  virtual kit::Task<std::shared_ptr<LocalTrack>> openCamera(CameraOptions options) = 0;
  virtual kit::Task<std::shared_ptr<LocalTrack>> openMicrophone(MicrophoneOptions options) = 0;
  virtual kit::Task<std::shared_ptr<LocalTrack>> openScreen(ScreenOptions options) = 0;

  virtual std::vector<Device> devices() const = 0;
  // Tells the new list whenever a device comes, goes, is muted or unmuted.
  virtual Feed<std::vector<Device>>& deviceChanges() = 0;
  // Switches a microphone on in the system, where people or a key may have muted it.
  virtual void unmuteMicrophone(const QString& deviceId) = 0;
  // Where the program is heard, with all that it plays; an empty id is the system default.
  virtual kit::Task<> selectAudioOutput(QString deviceId) = 0;

  // What can be shared now, with thumbnails that fit into the bounds, or without any when these are
  // empty. Nothing where the desktop allows no capture. The window stays alive meanwhile. What
  // differs from the look before is also told as screenChanges: look again every few seconds to
  // follow.
  virtual kit::Task<std::vector<ScreenSource>> screenSources(ScreenSource::Kind kind,
                                                             QSize thumbnails) = 0;
  virtual Feed<ScreenChange>& screenChanges() = 0;
  // Null where screenSources() tells what there is.
  virtual std::shared_ptr<ScreenChooser> screenChooser() { return nullptr; }
};

enum class DeviceSet {
  computer,
  synthetic,  // a moving test picture and a tone under the names of devices: for tests and company
};

// The real one, over the media library.
std::shared_ptr<MediaClient> createMediaClient(DeviceSet devices = DeviceSet::computer);

}  // namespace media
