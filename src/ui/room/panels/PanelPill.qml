import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A small button in a row of a list.
Pressable {
    id: pill

    property bool strong: false

    anchors.verticalCenter: parent ? parent.verticalCenter : undefined
    implicitWidth: Math.ceil(label.implicitWidth) + 2 * Theme.spaceM
    implicitHeight: 28
    radius: 14
    ringGap: 1

    contentItem: AppText {
        id: label
        text: pill.text
        color: pill.strong ? Theme.success : Theme.text
        font.pixelSize: Theme.captionSize
        font.weight: pill.strong ? Font.DemiBold : Font.Normal
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.NoWrap
    }
    background: Rectangle {
        radius: 14
        color: pill.strong ? Theme.successSoft : Theme.hover

        Rectangle {
            anchors.fill: parent
            radius: 14
            color: pill.down ? Theme.pressed : pill.hovered ? Theme.hover : "transparent"
        }
    }
}
