// What a meeting's service says to somebody who stands at its door.
#pragma once

#include <optional>

#include <QString>

#include "kit/instant.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

struct EntryFacts {
  std::optional<QString> blockReason;  // "LINK_EXPIRED", "CANCELLED", "NOT_FOUND"
  bool isKnown = false;                // the service has described the meeting
  QString meetingUuid;                 // a meeting has other ids, too, and is heard under this one
  QString seriesId;                    // in the links of a whole series, which lead to one room
  QString title;
  std::optional<QString> passcode;  // for who may know it
  bool isHost = false;
  bool isStarted = false;
  std::optional<kit::Instant> opensAt;  // a series that is not on
  bool hasWaitingRoom = false;
  bool hasPasscode = false;
  bool microphoneAllowed = true;
  bool cameraAllowed = true;
  bool screenShareAllowed = true;

  // Else the waiting room comes first.
  bool leadsStraightIn() const { return isHost || (isStarted && !hasWaitingRoom); }
  friend bool operator==(const EntryFacts&, const EntryFacts&) = default;
};

// Never fails: what cannot be learnt stays as above.
kit::Task<EntryFacts> loadEntryFacts(const kit::state::Reader& values, QString meetingId);

}  // namespace providers
