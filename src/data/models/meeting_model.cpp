#include "data/models/meeting.h"
#include "data/record.h"

namespace data {
namespace {

// Written for the device: times without a zone are its local time.
using M = MeetingModel;
constexpr Field<M> modelFields[] = {
    field<&M::id>,
    field<&M::meetingUuid>,
    field<&M::title>,
    field<&M::description>,
    field<&M::hostUserId>,
    field<&M::hostUsername>,
    field<&M::hostFirstName>,
    field<&M::hostLastName>,
    field<&M::scheduledStartTime>,
    field<&M::scheduledEndTime>,
    field<&M::actualStartTime>,
    field<&M::actualEndTime>,
    field<&M::status>,
    field<&M::maxParticipants>,
    field<&M::isPasswordProtected>,
    field<&M::meetingPassword>.secret(),
    field<&M::waitingRoomEnabled>,
    field<&M::dialInEnabled>,
    field<&M::dialInPin>.secret(),
    field<&M::ringAtStart>,
    field<&M::recordingEnabled>,
    field<&M::joinBeforeHost>,
    field<&M::muteOnEntry>,
    field<&M::allowParticipantRename>,
    field<&M::autoRecord>,
    field<&M::recordingLocation>,
    field<&M::isPersonal>,
    field<&M::sessionId>,
    serverTime<&M::sessionStartedAt>,
    serverTime<&M::sessionEndedAt>,
    field<&M::sessionParticipants>,
    field<&M::sessionHasChat>,
    field<&M::hasRecording>,
    field<&M::hostTzOffsetMinutes>,
    field<&M::hostTimeZone>,
    field<&M::participantAudioOn>,
    field<&M::hostVideoOn>,
    field<&M::participantVideoOn>,
    field<&M::participantScreenShareOn>,
    field<&M::chatPermission>,
    field<&M::recurrenceGroupId>,
    field<&M::recurrenceUnit>,
    field<&M::recurrenceInterval>,
    field<&M::recurrenceEndDate>,
    field<&M::recurrenceOccurrences>,
    field<&M::recurrenceDaysOfWeek>,
    field<&M::recurrenceMonthlyMode>,
    field<&M::recurrenceDayOfMonth>,
    field<&M::recurrenceNth>,
    field<&M::recurrenceNthWeekday>,
    field<&M::noFixedTime>,
    field<&M::isRecurringRoom>,
    field<&M::nextOccurrence>,
    field<&M::seriesPublicId>,
    field<&M::livekitRoomName>,
    field<&M::createdAt>,
    field<&M::updatedAt>,
    field<&M::participantCount>,
    field<&M::invitedCount>,
    field<&M::durationMinutes>,
    field<&M::canStart>,
    field<&M::meetingLink>,
    field<&M::participants>,
};

// A room that is there to come back to: its scheduled time says nothing about its end.
bool isStandingRoom(const MeetingModel& meeting) {
  return meeting.isRecurringRoom && (meeting.noFixedTime || meeting.nextOccurrence);
}

bool isOver(const MeetingModel& meeting) {
  return meeting.status == MeetingStatus::ended || meeting.status == MeetingStatus::cancelled;
}

}  // namespace

MeetingModel MeetingModel::fromResponse(const MeetingResponse& response) {
  return {response, QString::number(response.id), QString::number(response.hostUserId),
          response.meetingStatus};
}
kit::Json MeetingModel::toJson() const { return writeRecord(*this, modelFields); }
QString MeetingModel::toText() const { return recordText(*this, modelFields); }

bool MeetingModel::isExpired(kit::Instant now) const {
  return status == MeetingStatus::scheduled && !isStandingRoom(*this) &&
         scheduledEndTime.isBefore(now);
}

bool MeetingModel::isPast(kit::Instant now) const { return isOver(*this) || isExpired(now); }

bool MeetingModel::isPastForListing(kit::Instant now) const {
  if (isOver(*this)) return true;
  if (isStandingRoom(*this)) return false;
  return status == MeetingStatus::started || scheduledEndTime.isBefore(now);
}

std::optional<kit::Instant> MeetingModel::effectiveEnd() const {
  if (sessionId) return sessionEndedAt;
  if (isPersonal || noFixedTime) return std::nullopt;
  const auto start = sessionStartedAt                    ? *sessionStartedAt
                     : isRecurringRoom && nextOccurrence ? *nextOccurrence
                                                         : scheduledStartTime;
  return start + (scheduledEndTime - scheduledStartTime);
}

QString MeetingModel::publicJoinId() const {
  return seriesPublicId && !seriesPublicId->isEmpty() ? *seriesPublicId : meetingUuid;
}

QString MeetingModel::rowKey() const {
  return sessionId ? meetingUuid + '#' + QString::number(*sessionId) : meetingUuid;
}

QString MeetingModel::hostFullName() const {
  if (hostFirstName && hostLastName) return *hostFirstName + ' ' + *hostLastName;
  return hostFirstName ? *hostFirstName : hostLastName.value_or(hostUsername);
}

std::int64_t MeetingModel::scheduledDuration() const {
  return std::chrono::duration_cast<std::chrono::minutes>(scheduledEndTime - scheduledStartTime)
      .count();
}

bool MeetingModel::isHost(const std::optional<QString>& userId) const {
  return userId == hostUserId;
}

}  // namespace data
