#include "ui/home_actions/room_invitation.h"

#include "config/brand_config.h"
#include "ui/meeting_share/invitation.h"

using namespace Qt::StringLiterals;

namespace ui {

QString roomInvitationText(const l10n::AppLocalizations& texts, const data::UserModel& user,
                           const std::optional<data::MeetingModel>& room,
                           const QStringList& dialInNumbers, InvitationLength length) {
  const QString appName = config::BrandConfig::current().appName;
  auto way = room ? invitationTo(*room, dialInNumbers) : Invitation();
  way.meetingId = user.personalMeetingId.value_or(QString());

  QStringList lines;
  if (!way.title.isEmpty()) lines += way.title;
  lines += appName;
  lines += way.joinLink();
  lines += texts.room_meetingId() + u": "_s + user.formattedPmi();
  if (!way.passcode.isEmpty()) lines += texts.authPassword() + u": "_s + way.passcode;
  if (length == InvitationLength::full) {
    for (const QString& number : way.dialInNumbers)
      lines += texts.meeting_dialIn() + u": "_s + number;
    if (!way.dialInPin.isEmpty())
      lines += texts.meeting_phonePin() + u": "_s + way.dialInPin + u'#';
    lines += texts.pmi_invitationInstructions(appName);
  }
  return lines.join(u'\n').trimmed();
}

}  // namespace ui
