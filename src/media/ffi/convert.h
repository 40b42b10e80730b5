// Between the library's messages and the program's values.
#pragma once

#include "media/ffi/library.h"
#include "media/media_types.h"

namespace media::ffi {

QString text(const std::string& utf8);
QString nameIn(const std::string& utf8);  // what people call themselves
// Both enumerations list the same things in the same order.
TrackSource sourceOf(pb::TrackSource source);
pb::TrackSource sourceTo(TrackSource source);

Permissions permissionsOf(const pb::ParticipantPermission& permission);
Participant participantOf(const pb::ParticipantInfo& info);
Publication publicationOf(const pb::TrackPublicationInfo& info);

pb::RoomOptions roomOptionsTo(const ConnectOptions& options);
pb::TrackPublishOptions publishOptionsTo(const PublishOptions& options, TrackKind kind);

std::vector<SentStream> sentStreams(const pb::GetStatsCallback& statistics);
std::optional<ReceivedStream> receivedStream(const pb::GetStatsCallback& statistics);

}  // namespace media::ffi
