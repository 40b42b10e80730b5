import QtQuick
import Palvora.Theme

// Things of a panel that belong together, one below the other.
Rectangle {
    default property alias content: column.data
    property real padding: Theme.spaceXs

    width: parent ? parent.width : implicitWidth
    implicitHeight: column.implicitHeight + 2 * padding
    radius: Theme.radiusCard
    color: Theme.surface

    Column {
        id: column
        y: parent.padding
        width: parent.width
    }
}
