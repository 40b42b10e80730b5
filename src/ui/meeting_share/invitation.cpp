#include "ui/meeting_share/invitation.h"

#include "core/utils/deep_link_utils.h"

using namespace Qt::StringLiterals;

namespace ui {

QString Invitation::joinLink() const {
  return core::DeepLinkUtils::buildWebJoinLink(meetingId, passcode);
}

Invitation invitationTo(const data::MeetingModel& meeting, const QStringList& dialInNumbers) {
  Invitation invitation{.title = meeting.title,
                        .meetingId = meeting.publicJoinId(),
                        .passcode = {},
                        .dialInNumbers = dialInNumbers,
                        .dialInPin = {}};
  if (meeting.isPasswordProtected)
    invitation.passcode = meeting.meetingPassword.value_or(QString());
  if (meeting.dialInEnabled) invitation.dialInPin = meeting.dialInPin.value_or(QString());
  return invitation;
}

QList<InvitationField> invitationFields(const l10n::AppLocalizations& texts,
                                        const Invitation& invitation) {
  QList<InvitationField> fields{{texts.qr_meetingIdLabel(), invitation.meetingId}};
  if (!invitation.passcode.isEmpty())
    fields += InvitationField{texts.authPassword(), invitation.passcode};
  if (invitation.hasDialIn()) {
    for (const QString& number : invitation.dialInNumbers)
      fields += InvitationField{texts.meeting_dialIn(), number};
    fields += InvitationField{texts.meeting_phonePin(), invitation.dialInPin + u'#'};
  }
  return fields;
}

QString buildMeetingShareText(const l10n::AppLocalizations& texts, const Invitation& invitation) {
  QStringList lines{invitation.title, invitation.joinLink()};
  for (const auto& [label, value] : invitationFields(texts, invitation))
    lines += label + u": "_s + value;
  return lines.join(u'\n');
}

QString meetingShareText(const l10n::AppLocalizations& texts, const data::MeetingModel& meeting,
                         const QStringList& dialInNumbers) {
  return buildMeetingShareText(texts, invitationTo(meeting, dialInNumbers));
}

}  // namespace ui
