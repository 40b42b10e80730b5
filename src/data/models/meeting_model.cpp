#include "data/models/meeting.h"
#include "data/models/names.h"
#include "data/record.h"

namespace data {
namespace {

// Written for the device: times without a zone are its local time.
using Model = MeetingModel;
constexpr Field<Model> modelFields[] = {
    field<&Model::id>,
    field<&Model::meetingUuid>,
    field<&Model::title>,
    field<&Model::description>,
    field<&Model::hostUserId>,
    field<&Model::hostUsername>,
    field<&Model::hostFirstName>,
    field<&Model::hostLastName>,
    field<&Model::scheduledStartTime>,
    field<&Model::scheduledEndTime>,
    field<&Model::actualStartTime>,
    field<&Model::actualEndTime>,
    field<&Model::status>,
    field<&Model::maxParticipants>,
    field<&Model::isPasswordProtected>,
    field<&Model::meetingPassword>.secret(),
    field<&Model::waitingRoomEnabled>,
    field<&Model::dialInEnabled>,
    field<&Model::dialInPin>.secret(),
    field<&Model::ringAtStart>,
    field<&Model::recordingEnabled>,
    field<&Model::joinBeforeHost>,
    field<&Model::muteOnEntry>,
    field<&Model::allowParticipantRename>,
    field<&Model::autoRecord>,
    field<&Model::recordingLocation>,
    field<&Model::isPersonal>,
    field<&Model::sessionId>,
    serverTime<&Model::sessionStartedAt>,
    serverTime<&Model::sessionEndedAt>,
    count<&Model::sessionParticipants>,
    field<&Model::sessionHasChat>,
    field<&Model::hasRecording>,
    field<&Model::hostTzOffsetMinutes>,
    field<&Model::hostTimeZone>,
    field<&Model::participantAudioOn>,
    field<&Model::hostVideoOn>,
    field<&Model::participantVideoOn>,
    field<&Model::participantScreenShareOn>,
    field<&Model::chatPermission>,
    field<&Model::recurrenceGroupId>,
    field<&Model::recurrenceUnit>,
    field<&Model::recurrenceInterval>,
    field<&Model::recurrenceEndDate>,
    field<&Model::recurrenceOccurrences>,
    field<&Model::recurrenceDaysOfWeek>,
    field<&Model::recurrenceMonthlyMode>,
    field<&Model::recurrenceDayOfMonth>,
    field<&Model::recurrenceNth>,
    field<&Model::recurrenceNthWeekday>,
    field<&Model::noFixedTime>,
    field<&Model::isRecurringRoom>,
    field<&Model::nextOccurrence>,
    field<&Model::seriesPublicId>,
    field<&Model::livekitRoomName>,
    field<&Model::createdAt>,
    field<&Model::updatedAt>,
    count<&Model::participantCount>,
    count<&Model::invitedCount>,
    count<&Model::durationMinutes>,
    field<&Model::canStart>,
    field<&Model::meetingLink>,
    field<&Model::participants>,
};

// A room that is there to come back to: its scheduled time says nothing about its end.
bool isStandingRoom(const MeetingModel& meeting) {
  return meeting.isRecurringRoom && (meeting.noFixedTime || meeting.nextOccurrence);
}

bool isOver(const MeetingModel& meeting) {
  return meeting.status == MeetingStatus::ended || meeting.status == MeetingStatus::cancelled;
}

// Without a planned end it never is.
bool isOverdue(const MeetingModel& meeting, kit::Instant now) {
  return meeting.scheduledEndTime.micros() && meeting.scheduledEndTime.isBefore(now);
}

}  // namespace

MeetingModel MeetingModel::fromResponse(const MeetingResponse& response) {
  return {response, QString::number(response.id), QString::number(response.hostUserId),
          response.meetingStatus};
}
kit::Json MeetingModel::toJson() const { return writeRecord(*this, modelFields); }
QString MeetingModel::toText() const { return recordText(*this, modelFields); }

bool MeetingModel::isExpired(kit::Instant now) const {
  return status == MeetingStatus::scheduled && !isStandingRoom(*this) && isOverdue(*this, now);
}

bool MeetingModel::isPast(kit::Instant now) const { return isOver(*this) || isExpired(now); }

bool MeetingModel::isPastForListing(kit::Instant now) const {
  if (isOver(*this)) return true;
  if (isStandingRoom(*this)) return false;
  return status == MeetingStatus::started || isOverdue(*this, now);
}

std::optional<kit::Instant> MeetingModel::effectiveEnd() const {
  if (sessionId) return sessionEndedAt;
  if (isPersonal || noFixedTime || !hasTimes()) return std::nullopt;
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
  const QString first = hostFirstName.value_or(QString()), last = hostLastName.value_or(QString());
  if (isBlank(first + last)) return hostUsername;
  return hostFirstName && hostLastName ? first + ' ' + last : first + last;
}

std::int64_t MeetingModel::scheduledDuration() const {
  return std::chrono::duration_cast<std::chrono::minutes>(scheduledEndTime - scheduledStartTime)
      .count();
}

bool MeetingModel::isHost(const std::optional<QString>& userId) const {
  return userId == hostUserId;
}

}  // namespace data
