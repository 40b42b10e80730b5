// A room of the media library.
#pragma once

#include <chrono>
#include <map>
#include <optional>

#include <QHostAddress>
#include <QTimer>

#include "media/ffi/tracks.h"
#include "media/ffi/voice.h"
#include "media/media_client.h"
#include "platform/open_connections.h"

namespace media {
class AudioOutput;
}

namespace media::ffi {

class FfiRoom final : public MediaRoom, public std::enable_shared_from_this<FfiRoom> {
 public:
  static kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token,
                                                       ConnectOptions options,
                                                       std::shared_ptr<AudioOutput> output);
  FfiRoom(const pb::ConnectCallback::Result& result, bool asksToReturn,
          std::shared_ptr<AudioOutput> output);
  ~FfiRoom() override;

  ConnectionState connectionState() const override { return state_; }
  bool isRecording() const override { return recording_; }
  const Participant& localParticipant() const override { return local_; }
  const std::vector<Participant>& remoteParticipants() const override { return remotes_; }
  Feed<RoomEvent>& events() override { return events_; }

  kit::Task<Publication> publish(std::shared_ptr<LocalTrack> track,
                                 PublishOptions options) override;
  kit::Task<> unpublish(QString sid) override;
  void setSubscribed(const QString& sid, bool subscribed) override;
  void setVideoQuality(const QString& sid, VideoQuality quality) override;
  void setShownSize(const QString& sid, QSize size) override;
  void setPaused(const QString& sid, bool paused) override;
  kit::Task<> sendData(QByteArray data, DataOptions options) override;
  void reconnect() override;
  void confirmReturn() override;
  kit::Task<quint64> signsOfLife() override;
  kit::Task<> disconnect() override;

 private:
  // What this room holds for a publication beside the value that everybody sees.
  struct Held {
    Handle publication;
    Tap tap;  // remote sound on its way to the output, or the end of a local capture
    Tap muteChoices, muteChanges;
    // Published on a connection that was lost since, and maybe not on the next one.
    bool outdated = false;
    int unconfirmedMutes = 0;  // own changes that the library has yet to repeat as events
    std::optional<std::chrono::steady_clock::time_point> muteChosen;
    // What the library was asked for last, and whether it has yet to answer: asked for the opposite
    // meanwhile it gives a track without pictures.
    bool subscriptionAsked = false;
    bool subscriptionPending = false;
    std::chrono::steady_clock::time_point subscriptionChanged;
  };

  void start();
  void findServer(const QUrl& url);
  void close();
  void handle(const pb::RoomEvent& event);
  void handlePeople(const pb::RoomEvent& event);
  void handleTracks(const pb::RoomEvent& event);
  template <typename E, typename Change, typename Apply>
  void renew(const Change& change, Apply apply);

  Participant& addRemote(const pb::ParticipantInfo& info, Handle handle);
  void removeRemote(const pb::ParticipantDisconnected& event);
  void updateInfo(const pb::ParticipantInfo& info);
  void addPublication(Participant& participant, const pb::OwnedTrackPublication& publication);
  void removePublication(const std::string& identity, const std::string& sid);
  void settle(const Publication& publication);
  void askFor(const Publication& publication);
  void settleLater(const QString& sid);
  void attachTrack(const pb::TrackSubscribed& event);
  void giveUpTrack(const pb::TrackSubscriptionFailed& event);
  void detachTrack(const pb::TrackUnsubscribed& event);
  void unsubscribed(const QString& sid);
  void followMute(const std::string& identity, const std::string& sid, bool muted);
  void chooseMute(const std::shared_ptr<LocalTrack>& track, bool muted);
  void expectMuteEvent(const std::shared_ptr<LocalTrack>& track);
  void setMuted(const Participant& participant, Publication& publication, bool muted);
  void repeatMutes();
  void setSpeakers(const pb::ActiveSpeakersChanged& event);
  void followVoices();
  void changePermissions(const pb::ParticipantPermissionChanged& event);
  void endForbidden();
  void setRecording(bool active);
  void renewLocal(const pb::LocalTrackRepublished& event);
  void forgetLocal(const QString& sid, bool isLost = false);
  void forgetLost();
  void joinedAnew();
  void holdBack(bool held);
  void receiveData(const pb::DataPacketReceived& event);
  void setState(ConnectionState state);
  void end(DisconnectReason reason);

  Participant* participant(const QString& identity);
  Publication* remotePublication(const QString& sid);
  template <typename E>
  void tell(E event) {
    events_.send(RoomEvent(std::move(event)));
  }

  QString serverName_;
  QList<QHostAddress> serverAddresses_;
  quint16 serverPort_ = 0;
  Handle room_;
  Handle localHandle_;
  std::map<QString, Handle> remoteHandles_;
  std::map<QString, Held> held_;
  std::shared_ptr<AudioOutput> output_;

  ConnectionState state_ = ConnectionState::connected;
  std::optional<platform::PromptConnecting> connecting_;  // while it reconnects
  bool recording_ = false;
  std::map<TrackSource, int> withdrawals_;  // how often each was forbidden
  bool hasJoinedAnew_ = false;  // A lost connection was not taken up again, a new one was made.
  const bool asksToReturn_;
  bool isHeldBack_ = false;   // Nobody has confirmed that new one yet.
  bool isBack_ = true;        // The library's own word on the connection.
  bool knowsOfJoin_ = false;  // Several events tell of the same new join, some of them late.
  Participant local_;
  std::vector<Participant> remotes_;
  std::map<QString, Voice> speaking_;  // by identity
  QTimer listening_;                   // runs while somebody speaks
  Feed<RoomEvent> events_;
};

}  // namespace media::ffi
