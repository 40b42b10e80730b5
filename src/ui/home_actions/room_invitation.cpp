#include "ui/home_actions/room_invitation.h"

#include "config/brand_config.h"
#include "core/utils/deep_link_utils.h"

using namespace Qt::StringLiterals;

namespace ui {

QString roomInvitationText(const l10n::AppLocalizations& texts, const data::UserModel& user,
                           const std::optional<data::MeetingModel>& room,
                           const QStringList& dialInNumbers, InvitationLength length) {
  const QString appName = config::BrandConfig::current().appName;
  const QString passcode =
      room && room->isPasswordProtected ? room->meetingPassword.value_or(QString()) : QString();
  const QString pin =
      room && room->dialInEnabled ? room->dialInPin.value_or(QString()) : QString();

  QStringList lines;
  if (room && !room->title.isEmpty()) lines += room->title;
  lines += appName;
  lines += core::DeepLinkUtils::buildWebJoinLink(user.personalMeetingId.value_or(QString()), passcode);
  lines += texts.room_meetingId() + u": "_s + user.formattedPmi();
  if (!passcode.isEmpty()) lines += texts.authPassword() + u": "_s + passcode;
  if (length == InvitationLength::full) {
    if (!pin.isEmpty() && !dialInNumbers.isEmpty()) {
      for (const QString& number : dialInNumbers) lines += texts.meeting_dialIn() + u": "_s + number;
      lines += texts.meeting_phonePin() + u": "_s + pin + u'#';
    }
    lines += texts.pmi_invitationInstructions(appName);
  }
  return lines.join(u'\n').trimmed();
}

}  // namespace ui
