// Whether a whiteboard or somebody's screen has everybody's stage. A shared video has to wait for
// it then.
#pragma once

#include "kit/state/container.h"

namespace providers {

// By meeting.
extern const kit::Family<kit::Provider<bool>, QString> stageIsTakenProvider;

}  // namespace providers
