// What others need to join a meeting, and the text that tells them.
#pragma once

#include <QStringList>

#include "data/models/meeting.h"
#include "kit/state/container.h"
#include "l10n/localization.h"

namespace ui {

struct Invitation {
  QString title;
  QString meetingId;  // the public one
  QString passcode;   // empty: none is asked for, or none is known
  // Calling in takes both a number and a PIN; without one of them both are empty.
  QStringList dialInNumbers;
  QString dialInPin;

  QString joinLink() const;

  friend bool operator==(const Invitation&, const Invitation&) = default;
};

// One line of it, named in the user's language.
struct InvitationField {
  QString label;
  QString value;
};

Invitation invitationTo(const data::MeetingModel& meeting, const QStringList& dialInNumbers);
// The same for the meeting that the user is in, as far as it is known. What the service does not
// tell him he may have typed: the passcode. It changes with the meeting's details, the numbers and
// what was typed.
Invitation invitationToOpenMeeting(const kit::state::Reader& values, const QString& meetingId);

// Everything but the title and the link.
QList<InvitationField> invitationFields(const l10n::AppLocalizations& texts,
                                        const Invitation& invitation);

QString buildMeetingShareText(const l10n::AppLocalizations& texts, const Invitation& invitation);
QString meetingShareText(const l10n::AppLocalizations& texts, const data::MeetingModel& meeting,
                         const QStringList& dialInNumbers);

}  // namespace ui
