// What others need to join a meeting, and the text that tells them.
#pragma once

#include <QStringList>

#include "data/models/meeting.h"
#include "l10n/localization.h"

namespace ui {

struct Invitation {
  QString title;
  QString meetingId;  // the public one
  QString passcode;   // empty: none is asked for
  QStringList dialInNumbers;
  QString dialInPin;

  // Calling in takes both a number and a PIN.
  bool hasDialIn() const { return !dialInNumbers.isEmpty() && !dialInPin.isEmpty(); }
  QString joinLink() const;

  friend bool operator==(const Invitation&, const Invitation&) = default;
};

// One line of it, named in the user's language.
struct InvitationField {
  QString label;
  QString value;
};

Invitation invitationTo(const data::MeetingModel& meeting, const QStringList& dialInNumbers);

// Everything but the title and the link.
QList<InvitationField> invitationFields(const l10n::AppLocalizations& texts,
                                        const Invitation& invitation);

QString buildMeetingShareText(const l10n::AppLocalizations& texts, const Invitation& invitation);
QString meetingShareText(const l10n::AppLocalizations& texts, const data::MeetingModel& meeting,
                         const QStringList& dialInNumbers);

}  // namespace ui
