// Whether the user is in the meeting with this device.
#pragma once

#include "kit/state/container.h"

namespace providers {

// True also on his way into the meeting, and while a lost one is brought back. The meeting's page
// may stay open when he is not: he has gone on with another device, or was given up. What is said
// there is not for whoever sits before this one.
extern const kit::Provider<bool> attendingProvider;

}  // namespace providers
