// What somebody needs to join a meeting.
#pragma once

#include <QStringList>

#include "kit/state/container.h"

namespace ui {

struct MeetingFacts {
  QString title;
  QString id;
  QString passcode;
  QStringList phoneNumbers;
  QString phonePin;  // empty: nobody can call in
  QString inviteLink;
  QString host;

  // To send to others.
  QString toText() const;
  bool operator==(const MeetingFacts&) const = default;
};

// As far as they are known now. Guests know the passcode they have typed.
MeetingFacts meetingFacts(const kit::state::Reader& values, const QString& meetingId);

}  // namespace ui
