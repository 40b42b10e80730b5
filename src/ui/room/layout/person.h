// What the screens of a meeting want to know about one of its people.
#pragma once

#include "media/media_types.h"

namespace room_layout {

// The name, or the identity of somebody without a name.
QString displayNameOf(const media::Participant& person);
// Also who has no microphone.
bool isMuted(const media::Participant& person);
// What he sends is encrypted from end to end, and can be neither seen nor heard here.
bool isEncrypted(const media::Participant& person);

// His camera or microphone, or what takes its place, is on.
bool sends(const media::Participant& person, media::TrackSource device);
// Any video, of the camera or of a screen, that is not muted.
bool hasLiveVideo(const media::Participant& person);
// The video that the tile of a person shows. Null without one; never a shared screen.
const media::Publication* tileVideo(const media::Participant& person);

}  // namespace room_layout
