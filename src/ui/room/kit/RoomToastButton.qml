import QtQuick
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: control

    property bool emphasised: false

    implicitWidth: Math.ceil(contentItem.implicitWidth) + 24
    implicitHeight: contentItem.implicitHeight + 14
    radius: 11

    contentItem: AppText {
        text: control.text
        color: control.emphasised ? Theme.info : Theme.colorInk
        font.pixelSize: Theme.smallSize
        font.weight: control.emphasised ? Font.DemiBold : Font.Normal
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.NoWrap
    }
    background: Rectangle {
        radius: control.radius
        color: control.emphasised ? Theme.colorInk : Theme.colorLine
        PressTint {
            control: control
            color: control.emphasised ? Theme.shade : Theme.colorInk
        }
    }
}
