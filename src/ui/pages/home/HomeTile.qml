import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A large coloured square with its word below it.
Pressable {
    id: tile

    required property string iconName
    required property color tint
    property real size: 64
    property real textSize: Theme.bodySize
    // Stands after the word.
    default property alias extra: end.data

    implicitWidth: Math.max(size, Math.ceil(label.implicitWidth) + 2 * end.width)
    implicitHeight: contentItem.implicitHeight
    radius: Theme.radius
    ringGap: Theme.spaceSign

    contentItem: Item {
        implicitHeight: square.height + Theme.spaceM + label.height

        Rectangle {
            id: square
            anchors.horizontalCenter: parent.horizontalCenter
            width: tile.size
            height: width
            radius: Theme.radiusSheet
            gradient: Gradient {
                GradientStop { position: 0; color: Qt.lighter(tile.tint, 1.18) }
                GradientStop { position: 1; color: tile.tint }
            }

            PressTint {
                control: tile
                radius: square.radius
            }
            Icon {
                anchors.centerIn: parent
                name: tile.iconName
                size: 28
                color: Theme.colorInk
            }
        }
        AppText {
            id: label
            anchors.top: square.bottom
            anchors.topMargin: Theme.spaceM
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(implicitWidth, tile.width - 2 * end.width)
            text: tile.text
            font.pixelSize: tile.textSize
            font.weight: Font.DemiBold
            // Long words become a little smaller before they are cut.
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 10
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        Row {
            id: end
            anchors.left: label.right
            anchors.verticalCenter: label.verticalCenter
        }
    }
}
