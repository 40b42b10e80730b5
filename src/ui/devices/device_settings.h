// The dialog in which camera, microphone, loudspeaker and background are chosen.
#pragma once

#include <QObject>

namespace ui {

// `switches` turn camera and microphone on and off: an object with the members of
// RoomMediaSwitches.
void showDeviceSettings(QObject* switches, bool atBackgrounds = false);

}  // namespace ui
