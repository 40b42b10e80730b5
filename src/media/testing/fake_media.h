// A media client without media, for tests of the rules above it. Tests change its people and
// devices, and read in `calls` what the rules did, one line a call.
//
//   auto client = std::make_shared<FakeMediaClient>();
//   auto room = testing_kit::await(client->connect("ws://media", "token", {}));
//   client->room->join({.sid = "PA_1", .identity = "ann"});
//   client->room->offer("ann", {.sid = "TR_1", .kind = TrackKind::audio, .source =
//   TrackSource::microphone}); client->failNext("connect", "no network");      // the next such
//   call fails client->holdNext("openCamera").complete();      // the next such call waits for this
#pragma once

#include <deque>
#include <map>

#include "kit/tasks.h"
#include "media/capture/screen_catalogue.h"
#include "media/media_client.h"

namespace media {

// What all parts of one fake share: the record of calls, and what the next ones do.
class FakeScript {
 public:
  QStringList calls;

  void failNext(const QString& call, const QString& reason, MediaProblem problem);
  kit::Completer<> holdNext(const QString& call);

  // For the fakes: notes the call, waits and fails as told.
  kit::Task<> play(QString call, QString arguments = {});
  void note(const QString& call, const QString& arguments);

 private:
  struct Step {
    std::optional<MediaError> failure;
    std::optional<kit::Completer<>> hold;
  };
  std::map<QString, std::deque<Step>> steps_;
};

class FakeLocalTrack final : public LocalTrack {
 public:
  FakeLocalTrack(std::shared_ptr<FakeScript> script, TrackKind kind, QString name, QString deviceId)
      : LocalTrack(kind),
        script_(std::move(script)),
        name_(std::move(name)),
        deviceId_(std::move(deviceId)) {}

  std::vector<SentStream> sent;  // what statistics() gives
  void endCapture() { capturing_ = false; }

  QString deviceId() const override { return deviceId_; }
  bool isEnabled() const override { return enabled_; }
  void setEnabled(bool enabled) override;
  bool isMuted() const override { return muted_; }
  void followRoom(bool muted);
  // A working camera shows something all the time.
  void show();
  kit::Task<> setMuted(bool muted, bool keepCapturing) override;
  bool isCapturing() const override { return capturing_; }
  kit::Task<> restart() override;
  void stop() override;
  kit::Task<std::vector<SentStream>> statistics() override;

  // The room's side of muting; set by FakeMediaRoom.
  std::function<void(bool muted)> mutedChanged;

 private:
  std::shared_ptr<FakeScript> script_;
  QString name_, deviceId_;
  bool enabled_ = true, muted_ = false, capturing_ = true;
};

class FakeRemoteTrack final : public RemoteTrack {
 public:
  using RemoteTrack::RemoteTrack;
  bool isEnabled() const override { return enabled_; }
  void setEnabled(bool enabled) override { enabled_ = enabled; }
  kit::Task<std::optional<ReceivedStream>> statistics() override { co_return std::nullopt; }

 private:
  bool enabled_ = true;
};

class FakeMediaRoom final : public MediaRoom, public std::enable_shared_from_this<FakeMediaRoom> {
 public:
  explicit FakeMediaRoom(std::shared_ptr<FakeScript> script);

  // --- What others do in the room; each tells its event ---
  void join(Participant participant);
  void leave(const QString& identity, DisconnectReason reason = DisconnectReason::clientInitiated);
  void offer(const QString& identity, Publication publication);
  // Of the user's own tracks, one may also be lost with a connection.
  void withdraw(const QString& identity, const QString& sid, bool isLost = false);
  void mute(const QString& identity, const QString& sid, bool muted = true);
  // A host mutes something of the user's, which closes its device, or unmutes it.
  void muteOwn(TrackSource source, bool muted = true);
  void refuse(const QString& identity, const QString& sid);  // to send it
  void speak(const QStringList& identities);
  void permit(Permissions permissions);
  void measure(const QString& identity, ConnectionQuality quality);
  void record(bool active);
  void send(const QString& identity, const QString& topic, const QByteArray& data);
  void loseConnection();
  // The client has joined anew by itself; `regainConnection` follows when that is confirmed.
  void joinAnew();
  bool carriesMedia = true;  // not while the connection is lost, unless a test says so then
  void regainConnection();
  void end(DisconnectReason reason);
  // Subscriptions get their track a moment later unless this is false.
  bool deliversTracks = true;
  QString newestToken;

  ConnectionState connectionState() const override { return state_; }
  bool isRecording() const override { return recording_; }
  const Participant& localParticipant() const override { return local_; }
  const std::vector<Participant>& remoteParticipants() const override { return remotes_; }
  Feed<RoomEvent>& events() override { return events_; }
  QString token() const override { return newestToken; }
  kit::Task<Publication> publish(std::shared_ptr<LocalTrack> track,
                                 PublishOptions options) override;
  kit::Task<> unpublish(QString sid) override;
  void setSubscribed(const QString& sid, bool subscribed) override;
  void setShown(const QString& sid, std::optional<QSize> size) override;
  kit::Task<> sendData(QByteArray data, DataOptions options) override;
  void reconnect() override { script_->note(QStringLiteral("reconnect"), {}); }
  void confirmReturn() override;
  kit::Task<SignsOfLife> signsOfLife() override {
    signs_.received += carriesMedia;
    signs_.asked += 2;
    co_return signs_;
  }
  kit::Task<> disconnect() override;

 private:
  Participant& person(const QString& identity);
  Publication* publication(const QString& sid);
  void settle(const QString& identity, const QString& sid);

  std::shared_ptr<FakeScript> script_;
  ConnectionState state_ = ConnectionState::connected;
  bool recording_ = false;
  int published_ = 0;
  SignsOfLife signs_;
  Participant local_;
  std::vector<Participant> remotes_;
  Feed<RoomEvent> events_;
};

class FakeMediaClient : public MediaClient {
 public:
  FakeMediaClient();

  std::shared_ptr<FakeMediaRoom> room;  // the one connected last
  std::vector<Device> deviceList;
  std::vector<ScreenSource> sourceList;
  std::shared_ptr<ScreenChooser> chooser;  // for a desktop that asks itself
  QString missing;                         // the reason why meetings are not available

  QStringList& calls() { return script_->calls; }
  void failNext(const QString& call, const QString& reason,
                MediaProblem problem = MediaProblem::other) {
    script_->failNext(call, reason, problem);
  }
  kit::Completer<> holdNext(const QString& call) { return script_->holdNext(call); }
  void changeDevices(std::vector<Device> devices);
  // A moment goes by, in which cameras show something, unless they are broken.
  void film() const;
  bool camerasAreBroken = false;
  QSize cameraSize;  // in which the last one was opened
  // How many cameras and screens, or microphones, are open now.
  int capturing(TrackKind kind) const;

  QString unavailableReason() const override { return missing; }
  kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token,
                                                ConnectOptions options) override;
  kit::Task<std::shared_ptr<LocalTrack>> openCamera(CameraOptions options) override;
  kit::Task<std::shared_ptr<LocalTrack>> openMicrophone(MicrophoneOptions options) override;
  kit::Task<std::shared_ptr<LocalTrack>> openScreen(ScreenOptions options) override;
  std::vector<Device> devices() const override { return deviceList; }
  Feed<std::vector<Device>>& deviceChanges() override { return deviceChanges_; }
  void unmuteMicrophone(const QString& deviceId) override;
  kit::Task<> selectAudioOutput(QString deviceId) override;
  kit::Task<std::vector<ScreenSource>> screenSources(ScreenSource::Kind kind,
                                                     QSize thumbnails) override;
  Feed<ScreenChange>& screenChanges() override { return screens_.changes; }
  std::shared_ptr<ScreenChooser> screenChooser() override { return chooser; }

 private:
  kit::Task<std::shared_ptr<LocalTrack>> open(QString call, TrackKind kind, QString deviceId);

  std::shared_ptr<FakeScript> script_;
  std::vector<std::weak_ptr<FakeLocalTrack>> opened_;
  Feed<std::vector<Device>> deviceChanges_;
  ScreenMemory screens_;
};

}  // namespace media
