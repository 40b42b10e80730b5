#include "media/ffi/convert.h"

#include <array>

#include "kit/text.h"

namespace media::ffi {

static_assert(int(TrackSource::screenShareAudio) == pb::SOURCE_SCREENSHARE_AUDIO);
static_assert(int(DisconnectReason::agentError) == pb::AGENT_ERROR);
static_assert(int(ParticipantKind::bridge) == pb::PARTICIPANT_KIND_BRIDGE);
static_assert(int(ConnectionQuality::lost) == pb::QUALITY_LOST);
static_assert(int(VideoCodec::h265) == pb::H265);

QString text(const std::string& utf8) { return QString::fromStdString(utf8); }
QString nameIn(const std::string& utf8) { return kit::plainLine(text(utf8)); }
TrackSource sourceOf(pb::TrackSource source) { return static_cast<TrackSource>(source); }
pb::TrackSource sourceTo(TrackSource source) { return static_cast<pb::TrackSource>(source); }

Permissions permissionsOf(const pb::ParticipantPermission& permission) {
  Permissions result{
      permission.can_publish(), permission.can_subscribe(), permission.can_publish_data(), {}};
  for (const int source : permission.can_publish_sources())
    result.sources.push_back(sourceOf(static_cast<pb::TrackSource>(source)));
  return result;
}

Participant participantOf(const pb::ParticipantInfo& info) {
  Participant participant;
  participant.sid = text(info.sid());
  participant.identity = text(info.identity());
  participant.name = nameIn(info.name());
  participant.metadata = text(info.metadata());
  for (const auto& [key, value] : info.attributes())
    participant.attributes.insert(text(key), text(value));
  participant.kind = static_cast<ParticipantKind>(info.kind());
  participant.joinedAt = info.joined_at();
  if (info.has_permission()) participant.permissions = permissionsOf(info.permission());
  return participant;
}

Publication publicationOf(const pb::TrackPublicationInfo& info) {
  Publication publication;
  publication.sid = text(info.sid());
  publication.name = nameIn(info.name());
  publication.kind = info.kind() == pb::KIND_VIDEO ? TrackKind::video : TrackKind::audio;
  publication.source = sourceOf(info.source());
  publication.muted = info.muted();
  publication.simulcast = info.simulcasted();
  publication.size = QSize(static_cast<int>(info.width()), static_cast<int>(info.height()));
  publication.mimeType = text(info.mime_type());
  publication.encrypted = info.encryption_type() != pb::NONE;
  return publication;
}

pb::RoomOptions roomOptionsTo(const ConnectOptions& options) {
  pb::RoomOptions message;
  message.set_auto_subscribe(false);
  message.set_adaptive_stream(options.adaptiveStream);
  message.set_dynacast(options.dynacast);
  // With one for each direction, tracks that come back on a former one's line would stay dark.
  message.set_single_peer_connection(true);
  message.set_join_retries(1);
  // For joining, SignalProxy has a limit of its own; later the library waits there for the server.
  message.set_connect_timeout_ms(60000);
  auto* const rtc = message.mutable_rtc_config();
  rtc->set_ice_transport_type(pb::TRANSPORT_ALL);
  rtc->set_continual_gathering_policy(pb::GATHER_CONTINUALLY);
  for (const IceServer& server : options.iceServers) {
    auto* const added = rtc->add_ice_servers();
    for (const QString& url : server.urls) added->add_urls(url.toStdString());
    added->set_username(server.userName.toStdString());
    added->set_password(server.password.toStdString());
  }
  return message;
}

pb::TrackPublishOptions publishOptionsTo(const PublishOptions& options, TrackKind kind) {
  pb::TrackPublishOptions message;
  message.set_source(sourceTo(options.source));
  if (kind == TrackKind::audio) {
    message.set_dtx(true);
    message.set_red(true);
    if (options.maxBitrate) message.mutable_audio_encoding()->set_max_bitrate(options.maxBitrate);
    return message;
  }
  message.set_video_codec(static_cast<pb::VideoCodec>(options.codec));
  message.set_simulcast(options.simulcast);
  if (options.maxBitrate) {
    message.mutable_video_encoding()->set_max_bitrate(options.maxBitrate);
    message.mutable_video_encoding()->set_max_framerate(options.maxFrameRate);
  }
  if (options.keepResolution)
    message.set_degradation_preference(pb::DEGRADATION_PREFERENCE_MAINTAIN_RESOLUTION);
  return message;
}

std::vector<SentStream> sentStreams(const pb::GetStatsCallback& statistics) {
  static constexpr std::array limitations{"none", "cpu", "bandwidth", "other"};
  std::map<std::string, QString> mimeTypes;
  for (const auto& entry : statistics.stats())
    if (entry.has_codec())
      mimeTypes[entry.codec().rtc().id()] = text(entry.codec().codec().mime_type());
  std::vector<SentStream> streams;
  for (const auto& entry : statistics.stats()) {
    if (!entry.has_outbound_rtp()) continue;
    const auto& outbound = entry.outbound_rtp().outbound();
    SentStream stream;
    stream.layer = text(outbound.rid());
    stream.mimeType = mimeTypes[entry.outbound_rtp().stream().codec_id()];
    stream.size =
        QSize(static_cast<int>(outbound.frame_width()), static_cast<int>(outbound.frame_height()));
    if (!stream.size.isEmpty()) stream.frameRate = outbound.frames_per_second();
    stream.limitation = QString::fromLatin1(limitations.at(outbound.quality_limitation_reason()));
    stream.bytesSent = entry.outbound_rtp().sent().bytes_sent();
    streams.push_back(std::move(stream));
  }
  return streams;
}

std::optional<ReceivedStream> receivedStream(const pb::GetStatsCallback& statistics) {
  for (const auto& entry : statistics.stats()) {
    if (!entry.has_inbound_rtp()) continue;
    const auto& inbound = entry.inbound_rtp().inbound();
    const auto& received = entry.inbound_rtp().received();
    return ReceivedStream{
        QSize(static_cast<int>(inbound.frame_width()), static_cast<int>(inbound.frame_height())),
        inbound.frames_per_second(),
        inbound.bytes_received(),
        inbound.frames_decoded(),
        received.packets_lost(),
        received.jitter()};
  }
  return std::nullopt;
}

}  // namespace media::ffi
