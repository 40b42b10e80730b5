#include "data/models/meeting_requests.h"

#include "data/record.h"

namespace data {
namespace {

using C = MeetingCreateRequest;
constexpr Field<C> createFields[] = {
    field<&C::title>,
    field<&C::description>,
    serverTime<&C::scheduledStartTime>,
    serverTime<&C::scheduledEndTime>,
    field<&C::maxParticipants>,
    field<&C::isPasswordProtected>,
    field<&C::meetingPassword>.secret(),
    field<&C::waitingRoomEnabled>,
    field<&C::dialInEnabled>,
    field<&C::ringAtStart>,
    field<&C::recordingEnabled>,
    field<&C::joinBeforeHost>,
    field<&C::muteOnEntry>,
    field<&C::allowParticipantRename>,
    field<&C::autoRecord>,
    field<&C::recordingLocation>,
    field<&C::participantAudioOn>,
    field<&C::hostVideoOn>,
    field<&C::participantVideoOn>,
    field<&C::participantScreenShareOn>,
    field<&C::calendarType>,
    field<&C::recurrenceUnit>,
    field<&C::recurrenceInterval>,
    field<&C::recurrenceEndDate>,
    field<&C::recurrenceOccurrences>,
    field<&C::recurrenceDaysOfWeek>,
    field<&C::recurrenceMonthlyMode>,
    field<&C::recurrenceDayOfMonth>,
    field<&C::recurrenceNth>,
    field<&C::recurrenceNthWeekday>,
    field<&C::noFixedTime>,
    field<&C::recurringRoom>,
    field<&C::instant>,
    field<&C::hostTzOffsetMinutes>,
    field<&C::hostTimeZone>,
};

using U = MeetingUpdateRequest;
constexpr Field<U> updateFields[] = {
    field<&U::title>,
    field<&U::description>,
    serverTime<&U::scheduledStartTime>,
    serverTime<&U::scheduledEndTime>,
    field<&U::maxParticipants>,
    field<&U::isPasswordProtected>,
    field<&U::meetingPassword>.secret(),
    field<&U::waitingRoomEnabled>,
    field<&U::dialInEnabled>,
    field<&U::ringAtStart>,
    field<&U::recordingEnabled>,
    field<&U::participantAudioOn>,
    field<&U::hostVideoOn>,
    field<&U::participantVideoOn>,
    field<&U::participantScreenShareOn>,
    field<&U::hostTzOffsetMinutes>,
    field<&U::hostTimeZone>,
    field<&U::chatPermission>,
    field<&U::joinBeforeHost>,
    field<&U::muteOnEntry>,
    field<&U::allowParticipantRename>,
    field<&U::autoRecord>,
    field<&U::recordingLocation>,
    field<&U::recurrenceEndRule>,
    field<&U::recurrenceUnit>,
    field<&U::recurrenceInterval>,
    field<&U::recurrenceEndDate>,
    field<&U::recurrenceOccurrences>,
    field<&U::recurrenceDaysOfWeek>,
    field<&U::recurrenceMonthlyMode>,
    field<&U::recurrenceDayOfMonth>,
    field<&U::recurrenceNth>,
    field<&U::recurrenceNthWeekday>,
};

}  // namespace

kit::Json MeetingCreateRequest::toJson() const { return writeRecord(*this, createFields); }
QString MeetingCreateRequest::toText() const { return recordText(*this, createFields); }

kit::Json MeetingUpdateRequest::toJson() const { return writeRecord(*this, updateFields); }
QString MeetingUpdateRequest::toText() const { return recordText(*this, updateFields); }

}  // namespace data
