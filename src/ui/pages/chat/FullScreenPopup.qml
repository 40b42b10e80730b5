import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A dark sheet over the whole window, for pictures and films.
AppPopup {
    id: sheet

    default property alias content: stage.data

    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    padding: 0
    dim: false

    background: Rectangle { color: Theme.curtain }
    contentItem: FocusScope {
        focus: true

        Item {
            id: stage
            anchors.fill: parent
        }
        AppIconButton {
            anchors.right: parent.right
            anchors.top: parent.top
            anchors.margins: Theme.spaceL
            iconName: "x"
            iconSize: 24
            tint: Theme.colorInk
            fill: Theme.pictureDim
            text: Texts.commonClose
            onClicked: sheet.close()
        }
    }
}
