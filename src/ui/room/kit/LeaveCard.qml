import QtQuick
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: control

    required property color fill

    implicitHeight: contentItem.implicitHeight + 2 * Theme.spaceS
    ringGap: 1

    contentItem: AppText {
        text: control.text
        color: Theme.colorInk
        font.weight: Font.Medium
        horizontalAlignment: Text.AlignHCenter
        leftPadding: Theme.spaceS
        rightPadding: Theme.spaceS
    }
    background: Rectangle {
        radius: control.radius
        color: control.fill
        PressTint {
            control: control
            color: Theme.colorInk
        }
    }
}
