#include "meeting_facts_list.h"

#include "core/utils/time_zones.h"
#include "kit/text.h"
#include "l10n/dates.h"
#include "providers/meetings/meeting_order.h"
#include "ui/meeting_share/start_text.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::MeetingModel;

class Lines {
 public:
  using Mark = std::pair<QString, QVariant>;
  void add(const char* icon, const QString& label, const QString& value,
           std::initializer_list<Mark> marks = {}) {
    QVariantMap line{
        {u"icon"_s, QString::fromLatin1(icon)}, {u"label"_s, label}, {u"value"_s, value}};
    for (const auto& [name, mark] : marks) line[name] = mark;
    lines_ += line;
  }
  void addSwitch(const char* icon, const QString& label, bool on) {
    add(icon, label, on ? texts_.meeting_enabled() : texts_.meeting_disabled(), {{u"on"_s, on}});
  }

  // What several lists have; of a room without set times nothing about them.
  void addStart(const MeetingModel& meeting, const QString& form) {
    if (!meeting.hasTimes()) return;
    add("clock", texts_.meeting_startTime(), l10n::dateText(meeting.scheduledStartTime, form));
  }
  void addEnd(const MeetingModel& meeting, const QString& form) {
    if (!meeting.hasTimes()) return;
    add("calendar-check", texts_.meeting_endTime(), l10n::dateText(meeting.scheduledEndTime, form));
  }
  void addDuration(const MeetingModel& meeting) {
    if (!meeting.hasTimes()) return;
    add("timer", texts_.meeting_duration(),
        texts_.home_minutesShort(int(meeting.scheduledDuration())));
  }
  void addHost(const MeetingModel& meeting) {
    add("user", texts_.report_colHost(), kit::plainLine(meeting.hostFullName()));
  }
  void addMeetingId(const Invitation& invitation) {
    addCopied("link-simple", texts_.qr_meetingIdLabel(), invitation.meetingId,
              texts_.meeting_meetingIdCopied());
  }
  void addPasscode(const Invitation& invitation) {
    addCopied("lock", texts_.authPassword(), invitation.passcode, texts_.commonCopied());
  }
  void addJoinLink(const Invitation& invitation) {
    addCopied("arrow-square-out", texts_.meeting_joinLink(), invitation.joinLink(),
              texts_.meeting_joinLinkCopied());
  }
  QVariantList take() { return std::move(lines_); }

 private:
  void addCopied(const char* icon, const QString& label, const QString& value,
                 const QString& copied) {
    add(icon, label, value, {{u"copied"_s, copied}, {u"plain"_s, true}});
  }

  const l10n::AppLocalizations texts_ = l10n::texts();
  QVariantList lines_;
};

}  // namespace

MeetingStatusSign statusSignOf(const data::MeetingModel& meeting) {
  const auto texts = l10n::texts();
  switch (meeting.status) {
    case data::MeetingStatus::started:
      return {texts.meeting_statusInProgress(), u"video-camera"_s, u"success"_s};
    case data::MeetingStatus::ended:
      return {texts.meeting_statusEnded(), u"check-circle"_s, {}};
    case data::MeetingStatus::cancelled:
      return {texts.meeting_statusCancelled(), u"x-circle"_s, u"danger"_s};
    default:
      return {texts.meeting_statusScheduled(), u"clock"_s, u"info"_s};
  }
}

QVariantList factsOf(const data::MeetingModel& meeting, const Invitation& invitation) {
  const auto texts = l10n::texts();
  const auto moment = u"MMM d, y • h:mm a"_s;
  Lines lines;
  if (!meeting.isPersonal) {
    lines.addStart(meeting, moment);
    lines.addEnd(meeting, moment);
    lines.addDuration(meeting);
  }
  lines.addHost(meeting);
  lines.addMeetingId(invitation);
  if (!meeting.seriesPublicId.value_or(QString()).isEmpty())
    lines.add("repeat", texts.meeting_recurrenceRoom(), texts.meeting_recurrenceRoomHint());
  if (!invitation.passcode.isEmpty()) lines.addPasscode(invitation);
  lines.addJoinLink(invitation);
  return lines.take();
}

FactColumns factColumnsOf(const data::MeetingModel& meeting, const Invitation& invitation,
                          bool isHost) {
  const auto texts = l10n::texts();
  const auto day = u"MMM d, y"_s;
  Lines first, second, last;
  first.addStart(meeting, day);
  first.addDuration(meeting);
  first.addMeetingId(invitation);
  for (const QString& number : invitation.dialInNumbers)
    first.add("phone", texts.meeting_dialIn(), number, {{u"plain"_s, true}});
  if (!invitation.dialInPin.isEmpty())
    second.add("hash", texts.meeting_phonePin(), invitation.dialInPin + u'#',
               {{u"plain"_s, true}, {u"renewable"_s, isHost}});
  second.addEnd(meeting, day);
  second.addHost(meeting);
  if (invitation.passcode.isEmpty()) {
    second.addJoinLink(invitation);
  } else {
    second.addPasscode(invitation);
    last.addJoinLink(invitation);
  }
  return {first.take(), second.take(), last.take()};
}

QVariantList briefFactsOf(const data::MeetingModel& meeting, int people) {
  const auto texts = l10n::texts();
  Lines lines;
  lines.add("calendar-blank", texts.meeting_dateLabel(), startText(meeting, u"MMM d, y"_s));
  if (const auto start = providers::effectiveStart(meeting)) {
    lines.add("clock", texts.adminColTime(), l10n::dateText(*start, u"h:mm a"_s));
    lines.add("globe", texts.meeting_timeZone(), core::deviceZoneText(*start));
  }
  lines.add("user", texts.report_colHost(), kit::plainLine(meeting.hostFullName()));
  lines.add("users", texts.meeting_participantsSection(), texts.meetings_invitedCount(people));
  return lines.take();
}

QVariantList settingsOf(const data::MeetingModel& meeting, bool withWaitingRoom) {
  const auto texts = l10n::texts();
  Lines lines;
  lines.add("users-three", texts.meeting_maxParticipants(),
            QString::number(meeting.maxParticipants), {{u"on"_s, false}});
  lines.addSwitch("lock", texts.meeting_passwordProtection(), meeting.isPasswordProtected);
  if (withWaitingRoom)
    lines.addSwitch("sign-in", texts.meeting_waitingRoom(), meeting.waitingRoomEnabled);
  return lines.take();
}

}  // namespace ui
