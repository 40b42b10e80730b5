#include "services/media/livekit_service.h"

#include <algorithm>

#include "config/env_config.h"
#include "kit/jwt.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

constexpr auto goodbyeLimit = 3s;

// What the media server will allow who comes with such a token.
media::Permissions grantsIn(const kit::Json& claims) {
  static const std::map<QString, media::TrackSource> names{
      {u"camera"_s, media::TrackSource::camera},
      {u"microphone"_s, media::TrackSource::microphone},
      {u"screen_share"_s, media::TrackSource::screenShare},
      {u"screen_share_audio"_s, media::TrackSource::screenShareAudio}};
  const auto* const video = kit::member(claims, "video");
  if (!video) return {};
  media::Permissions grants;
  grants.canPublish = kit::boolMember(*video, "canPublish").value_or(true);
  grants.canSubscribe = kit::boolMember(*video, "canSubscribe").value_or(true);
  grants.canPublishData = kit::boolMember(*video, "canPublishData").value_or(grants.canPublish);
  if (const auto* const sources = kit::member(*video, "canPublishSources");
      sources && sources->is_array())
    for (const auto& source : *sources)
      if (source.is_string())
        if (const auto known = names.find(QString::fromStdString(source)); known != names.end())
          grants.sources.push_back(known->second);
  return grants;
}

// What the part of somebody in the meeting is; a new photo does not change it.
std::pair<QString, QString> partIn(const QString& metadata) {
  const auto facts = kit::parseJson(metadata).value_or(kit::Json());
  const auto role = kit::textMember(facts, "role").value_or(QString());
  return {role == u"host" || role == u"cohost" ? role : QString(),
          kit::textMember(facts, "chatId").value_or(QString())};
}

media::Permissions inOneOrder(media::Permissions rights) {
  std::ranges::sort(rights.sources);
  return rights;
}

media::MediaError overtaken() { return media::MediaError("the join was given up"); }

media::ConnectOptions connectOptions(const config::LiveKitConfig& config) {
  return {.iceServers = {{.urls = config.stunServers}},
          .adaptiveStream = config.roomOptions.adaptiveStream,
          .dynacast = config.roomOptions.dynacast,
          .asksToReturn = true};
}

// A server that does not answer holds up neither the leave nor the next join.
kit::Task<> close(std::shared_ptr<kit::Clock> clock, LiveKitService::Room room) {
  try {
    co_await kit::withTimeout(*clock, goodbyeLimit, room->disconnect());
  } catch (const std::exception&) {
    kit::logWarning(u"LiveKit disconnect failed: "_s + kit::currentErrorText());
  }
}

}  // namespace

LiveKitService::LiveKitService(std::shared_ptr<media::MediaClient> client,
                               std::shared_ptr<data::LiveKitRepository> repository,
                               config::LiveKitConfig config, std::shared_ptr<kit::Clock> clock)
    : client_(std::move(client)),
      repository_(std::move(repository)),
      config_(std::move(config)),
      clock_(std::move(clock)) {}

// --- Joining and leaving ---

kit::Task<LiveKitService::Room> LiveKitService::connectToMeeting(QString meetingId,
                                                                 data::RoomEntry entry) {
  const auto kept = shared_from_this();
  const auto attempt = attempts_.next();
  kit::logInfo(u"Connecting to LiveKit room for meeting "_s + meetingId);
  co_await leaveRoom();
  if (!attempt.current()) throw overtaken();
  Token token = co_await repository_->generateToken(meetingId, entry);
  if (!attempt.current()) throw overtaken();
  co_return co_await connectWithToken(attempt, std::move(token));
}

kit::Task<LiveKitService::Room> LiveKitService::connectWithPrefetchedToken(Token token) {
  const auto kept = shared_from_this();
  const auto attempt = attempts_.next();
  co_await leaveRoom();
  if (!attempt.current()) throw overtaken();
  co_return co_await connectWithToken(attempt, std::move(token));
}

kit::Task<LiveKitService::Room> LiveKitService::connectWithToken(Attempt attempt, Token token) {
  co_return co_await connections_.run([this, attempt, token] { return open(attempt, token); });
}

kit::Task<LiveKitService::Room> LiveKitService::open(Attempt attempt, Token token) {
  if (!attempt.current()) throw overtaken();
  const QString url = token.wsUrl.isEmpty() ? config::EnvConfig::current().liveKitUrl : token.wsUrl;
  Room room;
  try {
    room = co_await client_->connect(url, token.accessToken, connectOptions(config_));
  } catch (const std::exception&) {
    kit::logError(u"LiveKit connection failed: "_s + kit::currentErrorText());
    throw;
  }
  if (!attempt.current()) {
    co_await close(clock_, room);
    throw overtaken();
  }
  kit::logInfo(u"LiveKit connected"_s);
  token_ = std::move(token);
  room_ = room;
  co_return room;
}

kit::Task<> LiveKitService::disconnect() {
  const auto kept = shared_from_this();
  attempts_.next();
  co_await leaveRoom();
  // Somebody else may have left it a moment ago, and the goodbye be on its way.
  co_await connections_.run([]() -> kit::Task<> { co_return; });
}

kit::Task<> LiveKitService::leaveRoom() {
  const auto kept = shared_from_this();
  const Room room = std::exchange(room_, nullptr);
  token_.reset();
  if (!room) co_return;
  kit::logInfo(u"Disconnecting LiveKit room"_s);
  // Whatever becomes of the goodbye: nobody is seen or heard who has left.
  for (const auto& one : std::vector(room->localParticipant().publications))
    if (one.track) std::static_pointer_cast<media::LocalTrack>(one.track)->stop();
  co_await connections_.run([clock = clock_, room] { return close(clock, room); });
}

// --- In the room ---

std::optional<LiveKitService::Token> LiveKitService::token() const {
  auto newest = token_;
  if (newest) newest->accessToken = room_->token();
  return newest;
}

media::ConnectionState LiveKitService::connectionState() const {
  return room_ ? room_->connectionState() : media::ConnectionState::disconnected;
}

bool LiveKitService::isAsGranted(const Token& token) const {
  const auto claims = kit::jwtClaims(token.accessToken);
  const auto* const me = localParticipant();
  // A token that tells nothing was taken as it is when the room was joined, too.
  return !claims || !me ||
         (inOneOrder(grantsIn(*claims)) == inOneOrder(me->permissions) &&
          partIn(kit::textMember(*claims, "metadata").value_or(me->metadata)) ==
              partIn(me->metadata));
}

const media::Participant* LiveKitService::localParticipant() const {
  return room_ ? &room_->localParticipant() : nullptr;
}

std::shared_ptr<media::Track> LiveKitService::track(const QString& sid) const {
  if (!room_) return nullptr;
  const auto* found = room_->localParticipant().publicationWithSid(sid);
  for (const auto& remote : room_->remoteParticipants())
    if (!found) found = remote.publicationWithSid(sid);
  return found ? found->track : nullptr;
}

LiveKitService::Room LiveKitService::requireRoom() const {
  if (!room_) throw media::MediaError("LiveKit room is not connected");
  return room_;
}

kit::Task<media::Publication> LiveKitService::publishCameraTrack(
    std::shared_ptr<media::LocalTrack> track, int maxBitrate) {
  const auto& config = config_.roomOptions;
  const auto room = requireRoom();
  const media::PublishOptions options{.source = media::TrackSource::camera,
                                      .codec = media::VideoCodec::vp8,
                                      .simulcast = config.cameraSimulcast,
                                      .maxBitrate = maxBitrate,
                                      .maxFrameRate = config.cameraFramesPerSecond};
  co_return co_await room->publish(std::move(track), options);
}

kit::Task<media::Publication> LiveKitService::publishMicrophoneTrack(
    std::shared_ptr<media::LocalTrack> track) {
  const auto room = requireRoom();
  const media::PublishOptions options{.source = media::TrackSource::microphone};
  co_return co_await room->publish(std::move(track), options);
}

const kit::Provider<std::shared_ptr<LiveKitService>> liveKitServiceProvider{
    "liveKitService", [](kit::Ref ref) {
      return std::make_shared<LiveKitService>(
          ref.read(mediaClientProvider), ref.read(data::liveKitRepositoryProvider),
          ref.read(config::liveKitConfigProvider), ref.read(kit::clockProvider));
    }};

}  // namespace services
