// Whom the service means by a person of the meeting.
#pragma once

#include "media/media_types.h"

namespace ui {

// The key of his account for the service; empty when nobody knows it.
QString canonicalIdOf(const media::Participant& person);

}  // namespace ui
