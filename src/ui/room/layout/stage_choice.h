// What the stage of a running meeting is about, and who may be seen on it.
#pragma once

#include <optional>

#include "media/media_types.h"
#include "providers/room_view/view_prefs.h"

namespace room_layout {

using People = std::vector<media::Participant>;

enum class StageKind { gallery, speaker, sharedMedia, presentation, whiteboard };

struct StageFacts {
  bool whiteboardIsOpen = false;
  bool screenIsShared = false;
  bool mediaIsShared = false;
  bool speakerView = false;
};
StageKind chooseStage(const StageFacts& facts);

// Whose shared screen is shown: the preferred one's, or the first. Null when nobody shares.
const media::Participant* activeScreenSharer(const People& people,
                                             const std::optional<QString>& preferredIdentity);

// Positions of those who are not hidden by the user's choices; everybody when nobody would be left.
QList<int> visibleUnderViewPrefs(const People& people, const providers::RoomViewPrefs& view,
                                 const std::optional<QString>& preferredSharer);

}  // namespace room_layout
