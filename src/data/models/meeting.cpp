#include "data/models/meeting.h"

#include "data/models/names.h"
#include "data/record.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using M = MeetingResponse;
constexpr Field<M> responseFields[] = {
    required<&M::id>,
    required<&M::meetingUuid>,
    required<&M::title>,
    field<&M::description>,
    required<&M::hostUserId>,
    required<&M::hostUsername>,
    field<&M::hostFirstName>,
    field<&M::hostLastName>,
    serverTime<&M::scheduledStartTime>,
    serverTime<&M::scheduledEndTime>,
    serverTime<&M::actualStartTime>,
    serverTime<&M::actualEndTime>,
    field<&M::allowedDurationMinutes>,
    serverTime<&M::countdownStartedAt>,
    serverTime<&M::expiresAt>,
    required<&M::meetingStatus>,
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
    field<&M::calendarType>,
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
    serverTime<&M::nextOccurrence>,
    field<&M::seriesPublicId>,
    field<&M::livekitRoomName>,
    serverTime<&M::createdAt>,
    serverTime<&M::updatedAt>,
    field<&M::participantCount>,
    field<&M::invitedCount>,
    field<&M::durationMinutes>,
    field<&M::canStart>,
    field<&M::isOverSchedule>,
    field<&M::meetingLink>,
    field<&M::meetingUrl>,
    field<&M::hostUrl>,
    field<&M::waitingRoomUrl>,
    field<&M::participants>,
};

using P = ParticipantResponse;
constexpr Field<P> participantFields[] = {
    required<&P::id>,
    field<&P::userId>,
    field<&P::username>,
    field<&P::firstName>,
    field<&P::lastName>,
    field<&P::participantName>,
    field<&P::participantEmail>,
    field<&P::avatarUrl>,
    required<&P::participantRole>,
    required<&P::invitationStatus>,
    serverTime<&P::joinTime>,
    serverTime<&P::leaveTime>,
    field<&P::isMuted>,
    field<&P::isVideoEnabled>,
    field<&P::connectionQuality>,
};

}  // namespace

MeetingResponse MeetingResponse::fromJson(const kit::Json& json) {
  return readRecord(json, responseFields);
}
kit::Json MeetingResponse::toJson() const { return writeRecord(*this, responseFields); }
QString MeetingResponse::toText() const { return recordText(*this, responseFields); }

ParticipantResponse ParticipantResponse::fromJson(const kit::Json& json) {
  return readRecord(json, participantFields);
}
kit::Json ParticipantResponse::toJson() const { return writeRecord(*this, participantFields); }
QString ParticipantResponse::toText() const { return recordText(*this, participantFields); }

QString ParticipantResponse::fullName() const {
  if (firstName && lastName) return *firstName + ' ' + *lastName;
  for (const auto* name : {&firstName, &lastName, &username, &participantName})
    if (*name) return **name;
  return u"Anonymous"_s;
}

QString ParticipantResponse::initials() const {
  const auto first = firstLetter(firstName.value_or(QString()));
  const auto last = firstLetter(lastName.value_or(QString()));
  if (!first.isEmpty()) return first + last;
  if (username && !username->isEmpty()) return firstLetter(*username);

  const auto words =
      participantName.value_or(QString()).simplified().split(' ', Qt::SkipEmptyParts);
  if (words.size() > 1) return firstLetter(words.first()) + firstLetter(words.last());
  if (words.size() == 1) return firstLetter(words.first());

  const auto email = firstLetter(participantEmail.value_or(QString()).trimmed());
  return email.isEmpty() ? u"?"_s : email;
}

}  // namespace data
