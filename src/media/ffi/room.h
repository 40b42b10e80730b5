// A room of the media library.
#pragma once

#include <map>

#include "media/ffi/receiving.h"
#include "media/ffi/sending.h"
#include "media/ffi/signal_proxy.h"
#include "media/media_client.h"

namespace media::ffi {

class FfiRoom final : public MediaRoom, public std::enable_shared_from_this<FfiRoom> {
 public:
  static kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token,
                                                       ConnectOptions options,
                                                       std::shared_ptr<AudioOutput> output);
  FfiRoom(std::shared_ptr<SignalProxy> proxy, QString token,
          const pb::ConnectCallback::Result& result, bool asksToReturn,
          std::shared_ptr<AudioOutput> output);
  ~FfiRoom() override;

  ConnectionState connectionState() const override { return state(); }
  bool isRecording() const override { return recording_; }
  const Participant& localParticipant() const override { return mirror_->local; }
  const std::vector<Participant>& remoteParticipants() const override { return mirror_->remotes; }
  Feed<RoomEvent>& events() override { return mirror_->events; }
  QString token() const override { return token_; }

  kit::Task<Publication> publish(std::shared_ptr<LocalTrack> track,
                                 PublishOptions options) override;
  kit::Task<> unpublish(QString sid) override { return sending_->unpublish(std::move(sid)); }
  kit::Task<> sendData(QByteArray data, DataOptions options) override {
    return sending_->sendData(std::move(data), std::move(options));
  }
  void setSubscribed(const QString& sid, bool subscribed) override {
    receiving_.setSubscribed(sid, subscribed);
  }
  void setShown(const QString& sid, std::optional<QSize> size) override {
    receiving_.setShown(sid, size);
  }

  void reconnect() override;
  void confirmReturn() override;
  kit::Task<SignsOfLife> signsOfLife() override;
  kit::Task<> disconnect() override;

 private:
  static kit::Task<std::shared_ptr<MediaRoom>> enter(std::shared_ptr<SignalProxy> proxy,
                                                     QString token, ConnectOptions options,
                                                     std::shared_ptr<AudioOutput> output);
  void start();
  kit::Task<> letTracksArrive();
  kit::Task<> seeOthersOff();
  void close();
  void handle(const pb::RoomEvent& event);
  void handlePeople(const pb::RoomEvent& event);
  void handleTracks(const pb::RoomEvent& event);
  template <typename E, typename Change, typename Apply>
  void renew(const Change& change, Apply apply);

  Participant& addRemote(const pb::ParticipantInfo& info, Handle handle);
  void removeRemote(const QString& identity, DisconnectReason reason);
  void forgetAbsent();
  void updateInfo(const pb::ParticipantInfo& info);
  void changePermissions(const pb::ParticipantPermissionChanged& event);
  void removePublication(const QString& identity, const QString& sid);
  void followMute(const std::string& identity, const std::string& sid, bool muted);
  void beginToSpeak(const pb::ActiveSpeakersChanged& event);
  void setRecording(bool active);
  void receiveData(const pb::DataPacketReceived& event);

  void renewLocal(const pb::LocalTrackRepublished& event);
  void joinedAnew();
  void connectionLost();
  void setState(ConnectionState next);
  void end(DisconnectReason reason);

  ConnectionState state() const { return mirror_->connection; }
  template <typename E>
  void tell(E event) {
    mirror_->tell(std::move(event));
  }

  std::shared_ptr<SignalProxy> proxy_;
  QString token_;
  Handle room_;
  std::map<QString, Handle> remoteHandles_;

  const std::shared_ptr<RoomMirror> mirror_;
  const std::shared_ptr<Sending> sending_;
  Receiving receiving_;

  bool recording_ = false;
  const bool asksToReturn_;
  // The last loss of the connection. It is remembered until the next one, because several events
  // tell of the same new join, some of them late.
  struct Outage {
    bool isOver = true;  // by the library's own word
    // Where the lost connection was not taken up again but a new one made.
    enum class Join { none, unconfirmed, confirmed } join = Join::none;
  };
  Outage outage_;
};

}  // namespace media::ffi
