import QtQuick
import Palvora.Widgets

// Turns while something lasts. What is done at once shows nothing.
Spinner {
    size: 12
    opacity: 0

    SequentialAnimation on opacity {
        PauseAnimation { duration: 200 }
        NumberAnimation { to: 1; duration: 100 }
    }
}
