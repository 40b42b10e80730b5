// The dialog in which camera, microphone, loudspeaker and background are chosen.
#pragma once

#include <QObject>

namespace ui {

// `switches` turn camera and microphone on and off: an object with the members of
// RoomMediaSwitches. Without one they are those of the running meeting.
void showDeviceSettings(QObject* switches = nullptr, bool atBackgrounds = false);

}  // namespace ui
