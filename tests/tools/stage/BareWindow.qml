import QtQuick
import Palvora.Media

// The same videos at the same places, and nothing else.
Window {
    id: window

    required property var videos

    visible: true
    color: "#0B0B0B"

    Repeater {
        model: window.videos

        VideoView {
            required property var modelData

            x: modelData.area.x
            y: modelData.area.y
            width: modelData.area.width
            height: modelData.area.height
            radius: 12
            source: modelData.source
        }
    }
}
