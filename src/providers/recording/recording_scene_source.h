// The room as a local recording sees it.
#pragma once

#include "providers/room_session/room_state.h"
#include "providers/room_view/view_prefs.h"
#include "services/recording/recording_scene.h"

namespace providers {

// None outside of a room. Tracks are named by the sid of their publication.
std::optional<services::RecordingSceneInput> recordingSceneInput(const RoomState& room,
                                                                 const RoomViewPrefs& view,
                                                                 const QString& screenSharer,
                                                                 bool speakerView);

}  // namespace providers
