#include "ui/meeting_share/invitation.h"

#include "core/utils/deep_link_utils.h"
#include "providers/app/server_config_provider.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"

using namespace Qt::StringLiterals;

namespace ui {

QString Invitation::joinLink() const {
  return core::DeepLinkUtils::buildWebJoinLink(meetingId, passcode);
}

Invitation invitationTo(const data::MeetingModel& meeting, const QStringList& dialInNumbers) {
  Invitation invitation{.title = meeting.title,
                        .meetingId = meeting.publicJoinId(),
                        .passcode = {},
                        .dialInNumbers = {},
                        .dialInPin = {}};
  if (meeting.isPasswordProtected)
    invitation.passcode = meeting.meetingPassword.value_or(QString());
  const QString pin = meeting.dialInPin.value_or(QString());
  if (meeting.dialInEnabled && !pin.isEmpty() && !dialInNumbers.isEmpty()) {
    invitation.dialInNumbers = dialInNumbers;
    invitation.dialInPin = pin;
  }
  return invitation;
}

Invitation invitationToOpenMeeting(const kit::state::Reader& values, const QString& meetingId) {
  const auto meeting = meetingOf(values.read(providers::meetingDetailsNotifierProvider(meetingId)));
  Invitation invitation;
  if (meeting) invitation = invitationTo(*meeting, values.read(providers::dialInNumbersProvider));
  if (invitation.meetingId.isEmpty()) invitation.meetingId = meetingId;
  if (invitation.passcode.isEmpty())
    invitation.passcode =
        values.read(providers::joinValuesProvider(meetingId)).passcode.value_or(QString());
  return invitation;
}

QList<InvitationField> invitationFields(const l10n::AppLocalizations& texts,
                                        const Invitation& invitation) {
  QList<InvitationField> fields{{texts.qr_meetingIdLabel(), invitation.meetingId}};
  if (!invitation.passcode.isEmpty())
    fields += InvitationField{texts.authPassword(), invitation.passcode};
  for (const QString& number : invitation.dialInNumbers)
    fields += InvitationField{texts.meeting_dialIn(), number};
  if (!invitation.dialInPin.isEmpty())
    fields += InvitationField{texts.meeting_phonePin(), invitation.dialInPin + u'#'};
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
