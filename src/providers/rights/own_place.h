// What the open meeting has said about the local user. The room session keeps it true, also while
// the room is still being entered.
#pragma once

#include "kit/state/container.h"
#include "media/media_types.h"

namespace providers {

struct OwnPlace {
  QString meetingId;
  bool isEntered = false;   // the user is in the room
  bool isHost = false;      // as the service let him in; co-hosts are not meant
  QString canonicalId;      // by which the chat and grants know him
  media::Participant self;  // who he is and what he may send, without what he sends
  friend bool operator==(const OwnPlace&, const OwnPlace&) = default;
};

extern const kit::Cell<OwnPlace> ownPlaceProvider;

}  // namespace providers
