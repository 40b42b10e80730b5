// What is known of a person in the media room; much of it the service has written there.
#pragma once

#include "media/media_types.h"

namespace providers {

// By which the chat and the service know him; empty for somebody who is neither user nor guest.
QString chatIdOf(const media::Participant& person);

// The role is "host" or "cohost".
bool hasRole(const media::Participant& person, const QString& role);

// Somebody whom the host has yet to let in: nobody sees or hears him.
bool waitsToBeLetIn(const media::Participant& person);

bool sharesScreen(const media::Participant& person);

// The server's word on who speaks comes late: somebody who is muted does not speak.
bool showAsSpeaking(const media::Participant& person);

}  // namespace providers
