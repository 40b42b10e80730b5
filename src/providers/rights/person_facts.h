// What the service has written about a person for everybody in the media room.
#pragma once

#include "media/media_types.h"

namespace providers {

// By which the chat and the service know him; empty when it does not say.
QString chatIdOf(const media::Participant& person);

// The role is "host" or "cohost".
bool hasRole(const media::Participant& person, const QString& role);

}  // namespace providers
