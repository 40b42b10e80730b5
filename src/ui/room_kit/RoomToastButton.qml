import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

T.Button {
    id: control

    property bool emphasised: false

    implicitWidth: Math.ceil(contentItem.implicitWidth) + 24
    implicitHeight: contentItem.implicitHeight + 14
    Accessible.name: text
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    contentItem: AppText {
        text: control.text
        color: control.emphasised ? "#0464EE" : Theme.colorInk
        font.pixelSize: Theme.smallSize
        font.weight: control.emphasised ? Font.DemiBold : Font.Normal
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.NoWrap
    }
    background: Rectangle {
        radius: 11
        color: control.emphasised ? control.down ? "#C9DDFA" : control.hovered ? "#FFFFFF" : "#E6F0FF"
                                  : control.down ? "#38FFFFFF" : control.hovered ? "#2EFFFFFF" : "#1AFFFFFF"
        FocusRing {
            control: control
        }
    }
}
