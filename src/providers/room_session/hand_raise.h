// Whose hand is raised in the meeting.
#pragma once

#include <QSet>

#include "data/models/web_socket_event.h"
#include "kit/state/container.h"

namespace providers {

// The local user's own, and those that the service has told, by media identity.
extern const kit::Cell<bool> localHandRaisedProvider;
extern const kit::Cell<QSet<QString>> raisedHandsProvider;

// Raises the local hand, or lowers it. False without a connection to the service: then nothing
// changes and one is opened.
bool toggleHand(const kit::state::Reader& values, const QString& meetingId);

// Tells everybody how the local hand stands. False without a connection.
bool tellHand(const kit::state::Reader& values, const QString& meetingId, bool raised);

// Follows a raised or lowered hand of the participants topic. Whether it brought news: the service
// keeps no list of hands, so people also tell again how theirs stand.
bool applyHandEvent(const kit::state::Reader& values, const data::WebSocketEvent& event,
                    const QString& meetingId);

// When the meeting is left.
void forgetHands(const kit::state::Reader& values);

}  // namespace providers
