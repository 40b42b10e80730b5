// Grows whenever this program has changed a meeting on the service: lists of meetings load again.
#pragma once

#include "kit/state/container.h"

namespace providers {

extern const kit::Cell<int> meetingsChangedProvider;

void tellMeetingsChanged(const kit::state::Reader& values);

}  // namespace providers
