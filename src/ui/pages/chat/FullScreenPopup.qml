import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A dark sheet over the whole window, for pictures and films.
AppPopup {
    id: sheet

    // What it shows.
    required property string title
    default property alias content: stage.data

    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    padding: 0
    dim: false

    background: Rectangle { color: Theme.curtain }
    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: sheet.title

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
