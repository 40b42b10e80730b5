import QtQuick
import Palvora.Theme

// Turns while something is under way.
Icon {
    id: spinner

    name: "circle-notch"
    size: 32
    color: Theme.primary

    RotationAnimation on rotation {
        running: spinner.visible
        from: 0
        to: 360
        duration: 900
        loops: Animation.Infinite
    }
}
