import QtQuick

// One picture large, several side by side. Each opens them all, large.
Item {
    id: grid

    required property var pictures
    required property string meetingId

    readonly property int count: pictures.length
    // A single picture that cannot be shown is a file like any other.
    readonly property bool blank: count === 1 && (cells.count > 0 && cells.itemAt(0)?.blank === true)
    readonly property real gap: 2.5
    readonly property real half: (width - gap) / 2

    // The place of each picture that is shown.
    readonly property var places: {
        if (count === 1)
            return [Qt.rect(0, 0, width, height)];
        if (count === 2)
            return [Qt.rect(0, 0, half, height), Qt.rect(half + gap, 0, half, height)];
        if (count === 3) {
            const left = (width - gap) * 0.6, right = width - gap - left, low = (height - gap) / 2;
            return [Qt.rect(0, 0, left, height), Qt.rect(left + gap, 0, right, low), Qt.rect(left + gap, low + gap, right, low)];
        }
        return [0, 1, 2, 3].map(i => Qt.rect((i % 2) * (half + gap), Math.floor(i / 2) * (half + gap), half, half));
    }

    height: count === 1 ? single : count === 2 ? 146 : count === 3 ? 172 : width
    property real single: 150

    Repeater {
        id: cells
        model: Math.min(4, grid.count)

        PictureCell {
            required property int index
            readonly property rect place: grid.places[index]

            x: place.x
            y: place.y
            width: place.width
            height: place.height
            attachment: grid.pictures[index]
            meetingId: grid.meetingId
            more: index === 3 ? grid.count - 4 : 0
            // A single picture keeps its own shape, within bounds.
            onShapeKnown: shape => {
                if (grid.count === 1)
                    grid.single = Math.max(80, Math.min(300, grid.width / shape));
            }
            onClicked: viewer.open(grid.pictures, index)
        }
    }
    PictureViewer {
        id: viewer
        meetingId: grid.meetingId
    }
}
