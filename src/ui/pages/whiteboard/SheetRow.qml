import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A line of a menu or a sheet of tools: a picture, a text, and a tick where it is the present one.
T.AbstractButton {
    id: row

    property string iconName
    property Component face
    property bool danger: false
    // One of several, of which the present one has the tick.
    property bool isChoice: false
    property bool isCurrent: false
    readonly property color ink: danger ? Theme.dark.error : "#FFFFFF"

    implicitWidth: Math.ceil(label.implicitWidth) + 24 + 12 + leftPadding + rightPadding + (isChoice ? 32 : 0)
    implicitHeight: 48
    horizontalPadding: 16
    focusPolicy: Qt.StrongFocus
    Accessible.role: Accessible.MenuItem
    Accessible.name: text
    Accessible.checkable: isChoice
    Accessible.checked: isCurrent
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: Item {
        Item {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            width: 24
            height: 24
            Icon {
                anchors.centerIn: parent
                name: row.iconName
                visible: !row.face
                color: row.danger ? row.ink : "#B3FFFFFF"
            }
            Loader {
                anchors.centerIn: parent
                sourceComponent: row.face
            }
        }
        AppText {
            id: label
            anchors.left: sign.right
            anchors.right: tick.left
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            text: row.text
            color: row.ink
            elide: Text.ElideRight
        }
        Icon {
            id: tick
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "check"
            color: "#FFFFFF"
            width: row.isChoice ? size : 0
            visible: row.isCurrent
        }
    }
    background: Rectangle {
        color: "#FFFFFF"
        opacity: row.down ? 0.14 : row.hovered || row.visualFocus ? 0.08 : 0
    }
}
