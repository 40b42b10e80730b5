#include "data/models/meeting.h"

#include "data/models/names.h"
#include "data/record.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using Meeting = MeetingResponse;
constexpr Field<Meeting> meetingFields[] = {
    required<&Meeting::id>,
    required<&Meeting::meetingUuid>,
    required<&Meeting::title>,
    field<&Meeting::description>,
    required<&Meeting::hostUserId>,
    required<&Meeting::hostUsername>,
    field<&Meeting::hostFirstName>,
    field<&Meeting::hostLastName>,
    serverTime<&Meeting::scheduledStartTime>,
    serverTime<&Meeting::scheduledEndTime>,
    serverTime<&Meeting::actualStartTime>,
    serverTime<&Meeting::actualEndTime>,
    count<&Meeting::allowedDurationMinutes>,
    serverTime<&Meeting::countdownStartedAt>,
    serverTime<&Meeting::expiresAt>,
    required<&Meeting::meetingStatus>,
    field<&Meeting::maxParticipants>,
    field<&Meeting::isPasswordProtected>,
    field<&Meeting::meetingPassword>.secret(),
    field<&Meeting::waitingRoomEnabled>,
    field<&Meeting::dialInEnabled>,
    field<&Meeting::dialInPin>.secret(),
    field<&Meeting::ringAtStart>,
    field<&Meeting::recordingEnabled>,
    field<&Meeting::joinBeforeHost>,
    field<&Meeting::muteOnEntry>,
    field<&Meeting::allowParticipantRename>,
    field<&Meeting::autoRecord>,
    field<&Meeting::recordingLocation>,
    field<&Meeting::isPersonal>,
    field<&Meeting::sessionId>,
    serverTime<&Meeting::sessionStartedAt>,
    serverTime<&Meeting::sessionEndedAt>,
    count<&Meeting::sessionParticipants>,
    field<&Meeting::sessionHasChat>,
    field<&Meeting::hasRecording>,
    field<&Meeting::hostTzOffsetMinutes>,
    field<&Meeting::hostTimeZone>,
    field<&Meeting::participantAudioOn>,
    field<&Meeting::hostVideoOn>,
    field<&Meeting::participantVideoOn>,
    field<&Meeting::participantScreenShareOn>,
    field<&Meeting::chatPermission>,
    field<&Meeting::calendarType>,
    field<&Meeting::recurrenceGroupId>,
    field<&Meeting::recurrenceUnit>,
    field<&Meeting::recurrenceInterval>,
    field<&Meeting::recurrenceEndDate>,
    field<&Meeting::recurrenceOccurrences>,
    field<&Meeting::recurrenceDaysOfWeek>,
    field<&Meeting::recurrenceMonthlyMode>,
    field<&Meeting::recurrenceDayOfMonth>,
    field<&Meeting::recurrenceNth>,
    field<&Meeting::recurrenceNthWeekday>,
    field<&Meeting::noFixedTime>,
    field<&Meeting::isRecurringRoom>,
    serverTime<&Meeting::nextOccurrence>,
    field<&Meeting::seriesPublicId>,
    field<&Meeting::livekitRoomName>,
    serverTime<&Meeting::createdAt>,
    serverTime<&Meeting::updatedAt>,
    count<&Meeting::participantCount>,
    count<&Meeting::invitedCount>,
    count<&Meeting::durationMinutes>,
    field<&Meeting::canStart>,
    field<&Meeting::isOverSchedule>,
    field<&Meeting::meetingLink>,
    field<&Meeting::meetingUrl>,
    field<&Meeting::hostUrl>,
    field<&Meeting::waitingRoomUrl>,
    field<&Meeting::participants>,
};

using Invitee = ParticipantResponse;
constexpr Field<Invitee> inviteeFields[] = {
    required<&Invitee::id>,
    field<&Invitee::userId>,
    field<&Invitee::username>,
    field<&Invitee::firstName>,
    field<&Invitee::lastName>,
    field<&Invitee::participantName>,
    field<&Invitee::participantEmail>,
    field<&Invitee::avatarUrl>,
    required<&Invitee::participantRole>,
    required<&Invitee::invitationStatus>,
    serverTime<&Invitee::joinTime>,
    serverTime<&Invitee::leaveTime>,
    field<&Invitee::isMuted>,
    field<&Invitee::isVideoEnabled>,
    field<&Invitee::connectionQuality>,
};

}  // namespace

MeetingResponse MeetingResponse::fromJson(const kit::Json& json) {
  auto meeting = readRecord(json, meetingFields);
  // Services that hide it may send an empty one.
  if (isBlank(meeting.meetingPassword.value_or(QString()))) meeting.meetingPassword.reset();
  return meeting;
}
kit::Json MeetingResponse::toJson() const { return writeRecord(*this, meetingFields); }
QString MeetingResponse::toText() const { return recordText(*this, meetingFields); }

ParticipantResponse ParticipantResponse::fromJson(const kit::Json& json) {
  return readRecord(json, inviteeFields);
}
kit::Json ParticipantResponse::toJson() const { return writeRecord(*this, inviteeFields); }
QString ParticipantResponse::toText() const { return recordText(*this, inviteeFields); }

QString ParticipantResponse::fullName() const {
  if (firstName && lastName && !isBlank(*firstName + *lastName))
    return *firstName + ' ' + *lastName;
  for (const auto* name : {&firstName, &lastName, &username, &participantName})
    if (*name && !isBlank(**name)) return **name;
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
