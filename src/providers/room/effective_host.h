// Whether the local user leads the meeting, as its host or as a co-host.
#pragma once

#include "kit/state/container.h"

namespace providers {

extern const kit::Provider<bool> effectiveHostProvider;

}  // namespace providers
