// The values by which the program speaks about a media room.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>

#include <QByteArray>
#include <QMap>
#include <QSize>
#include <QString>
#include <QStringList>

#include "media/frames.h"

namespace media {

class Track;

enum class TrackKind { audio, video };
enum class TrackSource { unknown, camera, microphone, screenShare, screenShareAudio };
enum class ConnectionState { disconnected, connected, reconnecting };
enum class ConnectionQuality { unknown = -1, poor, good, excellent, lost };
enum class ParticipantKind { standard, ingress, egress, phone, agent, connector, bridge };
enum class VideoCodec { vp8, h264, av1, vp9, h265 };
enum class DisconnectReason {
  unknown,
  clientInitiated,
  duplicateIdentity,
  serverShutdown,
  participantRemoved,
  roomDeleted,
  stateMismatch,
  joinFailure,
  migration,
  signalClose,
  roomClosed,
  userUnavailable,
  userRejected,
  sipTrunkFailure,
  connectionTimeout,
  mediaFailure,
  agentError
};

// What people can be told about a failure.
enum class MediaProblem {
  other,
  deviceBusy,
  deviceMissing,
  notAllowed,
  sourceGone,
  notOffered,  // this desktop cannot do it
  noAnswer,
  notSecure,  // the server could be anybody
  noPath,     // it answers, and no sound or picture passes
  removed,    // by a host
  ended       // by a host, for everybody
};

// Whom a host sends away stays out. After any other goodbye, as that of a server which starts anew,
// one may come again.
std::optional<MediaProblem> whySentAway(DisconnectReason goodbye);

// Everything that the media client refuses or fails at. The text is for the log only.
class MediaError : public std::runtime_error {
 public:
  explicit MediaError(const std::string& text, MediaProblem problem = MediaProblem::other)
      : std::runtime_error(text), problem_(problem) {}
  explicit MediaError(const QString& text, MediaProblem problem = MediaProblem::other)
      : MediaError(text.toStdString(), problem) {}
  explicit MediaError(const char* text, MediaProblem problem = MediaProblem::other)
      : MediaError(std::string(text), problem) {}

  MediaProblem problem() const { return problem_; }

 private:
  MediaProblem problem_;
};

// What has come from the media server on the way of sound and pictures, and how often it was asked
// for a sign there. This can go on when the connection is lost otherwise.
struct SignsOfLife {
  quint64 received = 0;
  quint64 asked = 0;
};

struct Permissions {
  bool canPublish = true;
  bool canSubscribe = true;
  bool canPublishData = true;
  std::vector<TrackSource> sources;  // empty: every source

  bool allows(TrackSource source) const;
  bool operator==(const Permissions&) const = default;
};

// A track that somebody offers to the room.
struct Publication {
  QString sid;
  QString name;
  TrackKind kind = TrackKind::audio;
  TrackSource source = TrackSource::unknown;
  bool muted = false;
  bool simulcast = false;
  QSize size;
  QString mimeType;
  bool encrypted = false;        // end to end: nobody here can play it
  bool refused = false;          // by the server: it comes in no codec that is known here
  bool subscribed = false;       // asked for; the track follows once its media can flow
  std::shared_ptr<Track> track;  // a LocalTrack of the local participant, else a RemoteTrack

  bool operator==(const Publication&) const = default;
};

struct Participant {
  QString sid;
  QString identity;
  QString name;
  QString metadata;
  QMap<QString, QString> attributes;
  qint64 joinedAt = 0;  // seconds since the epoch
  ParticipantKind kind = ParticipantKind::standard;
  bool isLocal = false;
  bool isSpeaking = false;
  ConnectionQuality quality = ConnectionQuality::unknown;
  Permissions permissions;
  std::vector<Publication> publications;

  bool isPhone() const { return kind == ParticipantKind::phone; }
  // Of several one that is on.
  const Publication* publication(TrackSource source) const;
  const Publication* publicationWithSid(const QString& sid) const;
  // What is spoken into: the microphone, or any other sound but a shared one. One that is on goes
  // first.
  const Publication* voice() const;
  // What shows him: the camera, or any other video but a screen. One that is on goes first.
  const Publication* face() const;
  bool operator==(const Participant&) const = default;
};

// Puts somebody where he belongs by the time he joined. Servers name people in any order, and
// everybody should see the same one.
Participant& insertByJoining(std::vector<Participant>& people, Participant newcomer);

// --- Options ---

struct IceServer {
  QStringList urls;
  QString userName;
  QString password;
};

struct ConnectOptions {
  std::vector<IceServer> iceServers;
  bool adaptiveStream = true;
  bool dynacast = true;
  // After a loss the media server lets everybody back in who still has a token. With this the room
  // then sends nothing, and stays lost, until MediaRoom::confirmReturn().
  bool asksToReturn = false;
};

struct PublishOptions {
  TrackSource source = TrackSource::unknown;
  VideoCodec codec = VideoCodec::vp8;
  bool simulcast = true;
  int maxBitrate = 0;  // bits per second; 0: the media client's choice
  double maxFrameRate = 30;
  bool keepResolution = false;  // rather drop frames than sharpness
};

struct DataOptions {
  QString topic;
  bool reliable = true;
  QStringList destinations;  // identities; empty: everybody
};

// Changes a camera picture before anybody sees it. Runs on the camera's thread.
using VideoProcessor = std::function<VideoFrame(const VideoFrame&)>;

struct CameraOptions {
  QString deviceId;  // empty: the system default
  QSize size{1280, 720};
  double frameRate = 30;
  VideoProcessor processor;
};

struct MicrophoneOptions {
  QString deviceId;  // empty: the system default
  bool noiseSuppression = true;
  bool echoCancellation = true;
  bool autoGainControl = true;
  bool highPassFilter = true;
};

struct ScreenOptions {
  QString sourceId;  // empty: the first screen
  double frameRate = 15;
};

// --- Devices and what can be shared ---

enum class DeviceKind { audioInput, audioOutput, videoInput };

struct Device {
  QString id;
  QString groupId;
  DeviceKind kind = DeviceKind::audioInput;
  QString label;
  bool isDefault = false;
  bool muted = false;  // in the system

  bool operator==(const Device&) const = default;
};

struct ScreenSource {
  enum class Kind { screen, window };
  QString id;
  QString title;
  Kind kind = Kind::screen;
  QSize size;
  QImage thumbnail;  // null when there is none

  bool operator==(const ScreenSource&) const = default;
};

struct ScreenChange {
  enum class What { added, changed, removed };
  What what = What::added;
  ScreenSource source;

  bool operator==(const ScreenChange&) const = default;
};

// --- Statistics ---

// One encoded layer that leaves this computer. Without a picture size the encoder paused it.
struct SentStream {
  QString layer;
  QString mimeType;
  QSize size;
  std::optional<double> frameRate;
  QString limitation;  // none, cpu, bandwidth or other
  quint64 bytesSent = 0;

  bool operator==(const SentStream&) const = default;
};

struct ReceivedStream {
  QSize size;
  double frameRate = 0;
  quint64 bytesReceived = 0;
  quint64 framesDecoded = 0;
  qint64 packetsLost = 0;
  double jitter = 0;  // seconds

  bool operator==(const ReceivedStream&) const = default;
};

// --- What happens in a room ---
// The room's participants are up to date already when an event is told.

namespace event {
struct ParticipantConnected {
  QString identity;
};
struct ParticipantDisconnected {
  QString identity;
  DisconnectReason reason;
};
// After a reconnect somebody can have a new sid.
struct ParticipantSidChanged {
  QString identity;
  QString formerSid;
};
struct ParticipantNameChanged {
  QString identity;
};
struct ParticipantMetadataChanged {
  QString identity;
};  // metadata or attributes
struct PermissionsChanged {
  QString identity;
};
struct TrackPublished {
  QString identity;
  QString sid;
};
struct TrackUnpublished {
  QString identity;
  QString sid;
};
struct TrackSubscribed {
  QString identity;
  QString sid;
};
struct TrackUnsubscribed {
  QString identity;
  QString sid;
};
struct TrackSubscriptionFailed {
  QString identity;
  QString sid;
  QString error;
};
struct TrackMuted {
  QString identity;
  QString sid;
};
struct TrackUnmuted {
  QString identity;
  QString sid;
};
struct LocalTrackPublished {
  QString sid;
};
struct LocalTrackUnpublished {
  QString sid;
  // It could not follow to a new connection. The device still runs.
  bool isLost = false;
};
struct LocalTrackSubscribed {
  QString sid;
};
struct ActiveSpeakersChanged {
  QStringList identities;
};
struct ConnectionQualityChanged {
  QString identity;
};
struct DataReceived {
  QString identity;
  QString topic;
  QByteArray data;
  bool reliable;
};
struct RecordingChanged {
  bool active;
};
struct Reconnecting {};
// The lost connection was not taken up again: this client has joined anew, with its old token.
struct JoinedAnew {};
struct Reconnected {};
struct Disconnected {
  DisconnectReason reason;
};
}  // namespace event

using RoomEvent =
    std::variant<event::ParticipantConnected, event::ParticipantDisconnected,
                 event::ParticipantSidChanged, event::ParticipantNameChanged,
                 event::ParticipantMetadataChanged, event::PermissionsChanged,
                 event::TrackPublished, event::TrackUnpublished, event::TrackSubscribed,
                 event::TrackUnsubscribed, event::TrackSubscriptionFailed, event::TrackMuted,
                 event::TrackUnmuted, event::LocalTrackPublished, event::LocalTrackUnpublished,
                 event::LocalTrackSubscribed, event::ActiveSpeakersChanged,
                 event::ConnectionQualityChanged, event::DataReceived, event::RecordingChanged,
                 event::Reconnecting, event::JoinedAnew, event::Reconnected, event::Disconnected>;

}  // namespace media
