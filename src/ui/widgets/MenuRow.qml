import QtQuick
import Palvora.Theme

// One entry of a menu.
Pressable {
    id: row

    property string iconName
    // Still to press: then it says why nothing happens.
    property bool barred: false
    property bool danger: false
    // What it is about is open or runs.
    property bool highlighted: false
    // A word at the end.
    property string note
    // Rows that can be ticked keep the place for it.
    property bool tickable: false
    property bool ticked: false

    readonly property int signSize: 18
    readonly property real signRoom: signSize + Theme.spaceM
    readonly property real extra: (iconName !== "" ? signRoom : 0) + (tickable ? signRoom : 0)
                              + (note !== "" ? remark.implicitWidth + Theme.spaceM : 0)

    implicitWidth: Math.ceil(label.implicitWidth) + extra + leftPadding + rightPadding
    implicitHeight: Math.max(36, Math.ceil(label.height) + Theme.spaceL)
    horizontalPadding: Theme.spaceM
    radius: Theme.radiusS
    ringGap: 0
    opacity: enabled && !barred ? 1 : 0.45
    Accessible.role: Accessible.MenuItem
    Accessible.checkable: tickable
    Accessible.checked: ticked

    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: row.iconName
            visible: name !== ""
            size: row.signSize
            color: row.danger ? Theme.errorText : row.highlighted ? Theme.primary : Theme.textSoft
        }
        AppText {
            id: label
            anchors.left: parent.left
            anchors.leftMargin: sign.visible ? row.signRoom : 0
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - row.extra
            text: row.text
            color: row.danger ? Theme.errorText : row.highlighted ? Theme.primary : Theme.text
        }
        AppText {
            id: remark
            anchors.right: parent.right
            anchors.rightMargin: row.tickable ? row.signRoom : 0
            anchors.verticalCenter: parent.verticalCenter
            text: row.note
            soft: true
            font.pixelSize: Theme.captionSize
            wrapMode: Text.NoWrap
        }
        Icon {
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "check"
            size: row.signSize
            color: Theme.primary
            visible: row.ticked
        }
    }
    background: Rectangle {
        radius: row.radius
        color: row.down ? Theme.pressed : row.hovered || row.activeFocus ? Theme.hover : "transparent"
    }
}
