#include "meeting_facts_list.h"

#include "core/utils/meeting_time_zone.h"
#include "kit/text.h"
#include "l10n/dates.h"
#include "providers/meetings/meeting_order.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

class Lines {
 public:
  void add(const char* icon, const QString& label, const QString& value,
           const QString& copied = {}) {
    QVariantMap line{
        {u"icon"_s, QString::fromLatin1(icon)}, {u"label"_s, label}, {u"value"_s, value}};
    if (!copied.isEmpty()) line[u"copied"_s] = copied;
    lines_ += line;
  }
  void addSwitch(const char* icon, const QString& label, bool on) {
    const auto texts = l10n::texts();
    add(icon, label, on ? texts.meeting_enabled() : texts.meeting_disabled());
    auto line = lines_.takeLast().toMap();
    line[u"on"_s] = on;
    lines_ += line;
  }
  QVariantList take() { return std::move(lines_); }

 private:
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
    lines.add("clock", texts.meeting_startTime(), l10n::dateText(meeting.scheduledStartTime, moment));
    lines.add("calendar-check", texts.meeting_endTime(),
              l10n::dateText(meeting.scheduledEndTime, moment));
    lines.add("timer", texts.meeting_duration(),
              texts.home_minutesShort(int(meeting.scheduledDuration())));
  }
  lines.add("user", texts.report_colHost(), kit::plainLine(meeting.hostFullName()));
  lines.add("link-simple", texts.qr_meetingIdLabel(), invitation.meetingId,
            texts.meeting_meetingIdCopied());
  if (meeting.seriesPublicId)
    lines.add("repeat", texts.meeting_recurrenceRoom(), texts.meeting_recurrenceRoomHint());
  if (!invitation.passcode.isEmpty())
    lines.add("lock", texts.authPassword(), invitation.passcode, texts.commonCopied());
  lines.add("arrow-square-out", texts.meeting_joinLink(), invitation.joinLink(),
            texts.meeting_joinLinkCopied());
  return lines.take();
}

QVariantList briefFactsOf(const data::MeetingModel& meeting, int people) {
  const auto texts = l10n::texts();
  const auto start = providers::effectiveStart(meeting);
  Lines lines;
  lines.add("calendar-blank", texts.meeting_dateLabel(), l10n::dateText(start, u"MMM d, y"_s));
  lines.add("clock", texts.adminColTime(), l10n::dateText(start, u"h:mm a"_s));
  lines.add("globe", texts.meeting_timeZone(),
            meeting.hostTimeZone.value_or(core::MeetingTimeZone::deviceZone()));
  lines.add("user", texts.report_colHost(), kit::plainLine(meeting.hostFullName()));
  lines.add("users", texts.meeting_participantsSection(), texts.meetings_invitedCount(people));
  return lines.take();
}

QVariantList settingsOf(const data::MeetingModel& meeting, bool withWaitingRoom) {
  const auto texts = l10n::texts();
  Lines lines;
  lines.add("users-three", texts.meeting_maxParticipants(), QString::number(meeting.maxParticipants));
  lines.addSwitch("lock", texts.meeting_passwordProtection(), meeting.isPasswordProtected);
  if (withWaitingRoom)
    lines.addSwitch("sign-in", texts.meeting_waitingRoom(), meeting.waitingRoomEnabled);
  return lines.take();
}

}  // namespace ui
