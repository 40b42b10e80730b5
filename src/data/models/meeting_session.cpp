#include "data/models/meeting_session.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/record.h"
#include "kit/text.h"

namespace data {
namespace {

using Session = MeetingSessionInfo;
constexpr Field<Session> sessionFields[] = {
    required<&Session::id>,           field<&Session::title>,
    serverTime<&Session::startedAt>,  serverTime<&Session::endedAt>,
    field<&Session::status>,          count<&Session::peakParticipants>,
    count<&Session::durationSeconds>, unkept<Session, std::int64_t>("recordingCount"),
    count<&Session::messageCount>,    count<&Session::attendeeCount>,
};

constexpr Field<Recording> recordingFields[] = {
    required<&Recording::id>,          field<&Recording::sessionId>,
    field<&Recording::name>,           field<&Recording::status>,
    serverTime<&Recording::startedAt>, count<&Recording::durationSeconds>,
    field<&Recording::fileSize>,       field<&Recording::available>,
    field<&Recording::playbackUrl>,    field<&Recording::downloadUrl>,
};

constexpr Field<LiveParticipant> liveFields[] = {
    unkept<LiveParticipant, std::int64_t>("joinedAt"),
    field<&LiveParticipant::identity>,
    field<&LiveParticipant::name>,
    field<&LiveParticipant::role>,
};

std::optional<QString> labelOf(std::optional<std::int64_t> seconds) {
  if (!seconds || *seconds <= 0) return std::nullopt;
  return kit::durationText(std::chrono::seconds(*seconds));
}

}  // namespace

MeetingSessionInfo MeetingSessionInfo::fromJson(const kit::Json& json) {
  return readRecord(json, sessionFields);
}
std::optional<QString> MeetingSessionInfo::durationLabel() const {
  return labelOf(durationSeconds);
}

bool Recording::hasFailed() const {
  return !available && std::ranges::any_of(std::array{"FAIL", "ERROR", "ABORT", "CANCEL"},
                                           [&](auto* part) { return status.contains(part); });
}

Recording Recording::fromJson(const kit::Json& json) { return readRecord(json, recordingFields); }
std::optional<QString> Recording::durationLabel() const { return labelOf(durationSeconds); }

std::optional<QString> Recording::sizeLabel() const {
  if (!fileSize || *fileSize < 1) return std::nullopt;
  constexpr const char* units[] = {" B", " KB", " MB", " GB"};
  auto size = static_cast<double>(*fileSize);
  int unit = 0;
  for (; size >= 1024 && unit < 3; ++unit) size /= 1024;
  if (size >= 100 || unit == 0) return QString::number(std::round(size), 'f', 0) + units[unit];
  return QString::number(std::round(size * 10) / 10, 'f', 1) + units[unit];
}

LiveParticipant LiveParticipant::fromJson(const kit::Json& json) {
  auto participant = readRecord(json, liveFields);
  participant.name = participant.name.trimmed();
  return participant;
}

}  // namespace data
