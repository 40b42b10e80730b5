#include "data/models/meeting_requests.h"

#include "data/record.h"

namespace data {
namespace {

using NewMeeting = MeetingCreateRequest;
constexpr Field<NewMeeting> createFields[] = {
    field<&NewMeeting::title>,
    field<&NewMeeting::description>,
    serverTime<&NewMeeting::scheduledStartTime>,
    serverTime<&NewMeeting::scheduledEndTime>,
    field<&NewMeeting::maxParticipants>,
    field<&NewMeeting::isPasswordProtected>,
    field<&NewMeeting::meetingPassword>.secret(),
    field<&NewMeeting::waitingRoomEnabled>,
    field<&NewMeeting::dialInEnabled>,
    field<&NewMeeting::ringAtStart>,
    field<&NewMeeting::recordingEnabled>,
    field<&NewMeeting::joinBeforeHost>,
    field<&NewMeeting::muteOnEntry>,
    field<&NewMeeting::allowParticipantRename>,
    field<&NewMeeting::autoRecord>,
    field<&NewMeeting::recordingLocation>,
    field<&NewMeeting::participantAudioOn>,
    field<&NewMeeting::hostVideoOn>,
    field<&NewMeeting::participantVideoOn>,
    field<&NewMeeting::participantScreenShareOn>,
    field<&NewMeeting::calendarType>,
    field<&NewMeeting::recurrenceUnit>,
    field<&NewMeeting::recurrenceInterval>,
    field<&NewMeeting::recurrenceEndDate>,
    field<&NewMeeting::recurrenceOccurrences>,
    field<&NewMeeting::recurrenceDaysOfWeek>,
    field<&NewMeeting::recurrenceMonthlyMode>,
    field<&NewMeeting::recurrenceDayOfMonth>,
    field<&NewMeeting::recurrenceNth>,
    field<&NewMeeting::recurrenceNthWeekday>,
    field<&NewMeeting::noFixedTime>,
    field<&NewMeeting::recurringRoom>,
    field<&NewMeeting::instant>,
    field<&NewMeeting::hostTzOffsetMinutes>,
    field<&NewMeeting::hostTimeZone>,
};

using Changes = MeetingUpdateRequest;
constexpr Field<Changes> updateFields[] = {
    field<&Changes::title>,
    field<&Changes::description>,
    serverTime<&Changes::scheduledStartTime>,
    serverTime<&Changes::scheduledEndTime>,
    field<&Changes::maxParticipants>,
    field<&Changes::isPasswordProtected>,
    field<&Changes::meetingPassword>.secret(),
    field<&Changes::waitingRoomEnabled>,
    field<&Changes::dialInEnabled>,
    field<&Changes::ringAtStart>,
    field<&Changes::recordingEnabled>,
    field<&Changes::participantAudioOn>,
    field<&Changes::hostVideoOn>,
    field<&Changes::participantVideoOn>,
    field<&Changes::participantScreenShareOn>,
    field<&Changes::hostTzOffsetMinutes>,
    field<&Changes::hostTimeZone>,
    field<&Changes::chatPermission>,
    field<&Changes::joinBeforeHost>,
    field<&Changes::muteOnEntry>,
    field<&Changes::allowParticipantRename>,
    field<&Changes::autoRecord>,
    field<&Changes::recordingLocation>,
    field<&Changes::recurrenceEndRule>,
    field<&Changes::recurrenceUnit>,
    field<&Changes::recurrenceInterval>,
    field<&Changes::recurrenceEndDate>,
    field<&Changes::recurrenceOccurrences>,
    field<&Changes::recurrenceDaysOfWeek>,
    field<&Changes::recurrenceMonthlyMode>,
    field<&Changes::recurrenceDayOfMonth>,
    field<&Changes::recurrenceNth>,
    field<&Changes::recurrenceNthWeekday>,
};

}  // namespace

kit::Json MeetingCreateRequest::toJson() const { return writeRecord(*this, createFields); }
QString MeetingCreateRequest::toText() const { return recordText(*this, createFields); }

MeetingUpdateRequest MeetingUpdateRequest::of(const MeetingDetails& meeting) {
  return {.title = meeting.title,
          .isPasswordProtected = meeting.isPasswordProtected,
          .meetingPassword = meeting.isPasswordProtected ? meeting.meetingPassword : std::nullopt,
          .waitingRoomEnabled = meeting.waitingRoomEnabled,
          .dialInEnabled = meeting.dialInEnabled,
          .hostVideoOn = meeting.hostVideoOn,
          .participantVideoOn = meeting.participantVideoOn,
          .participantScreenShareOn = meeting.participantScreenShareOn};
}

kit::Json MeetingUpdateRequest::toJson() const { return writeRecord(*this, updateFields); }
QString MeetingUpdateRequest::toText() const { return recordText(*this, updateFields); }

}  // namespace data
