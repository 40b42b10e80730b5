// Whose hand is raised in the meeting.
#pragma once

#include <QSet>

#include "data/models/web_socket_event.h"
#include "kit/state/container.h"

namespace providers {

// The local user's own, and everybody's by media identity. A hand is raised when the service has
// told it to all.
extern const kit::Cell<bool> localHandRaisedProvider;
extern const kit::Cell<QSet<QString>> raisedHandsProvider;

// Asks the service to raise the local hand, or to lower it. False without a connection: then one is
// opened.
bool toggleHand(const kit::state::Reader& values, const QString& meetingId);

// Follows a raised or lowered hand of the participants topic.
void applyHandEvent(const kit::state::Reader& values, const data::WebSocketEvent& event,
                    const QString& meetingId);

// Without the sound that goes with it.
void showHand(const kit::state::Reader& values, const QString& identity, bool raised);

// When the meeting is left.
void forgetHands(const kit::state::Reader& values);

}  // namespace providers
