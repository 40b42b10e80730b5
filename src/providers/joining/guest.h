// Whoever takes part without signing in.
#pragma once

#include "kit/state/container.h"

namespace providers {

// A guest enters a meeting. Under another name than the last one he is somebody else, who finds
// nothing of that one. Only who has told his name on this very way, and has been in no meeting yet,
// may still correct it.
void enterAsGuest(const kit::state::Reader& values, const QString& meetingId, const QString& name);

}  // namespace providers
