import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

T.Button {
    id: control

    required property color fill

    implicitHeight: contentItem.implicitHeight + 16
    Accessible.name: text
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    contentItem: AppText {
        text: control.text
        color: Theme.colorInk
        font.weight: Font.Medium
        horizontalAlignment: Text.AlignHCenter
        leftPadding: 8
        rightPadding: 8
    }
    background: Rectangle {
        radius: 8
        color: control.down ? Qt.darker(control.fill, 1.2) : control.hovered ? Qt.lighter(control.fill, 1.25) : control.fill
        FocusRing {
            control: control
            anchors.margins: -1
        }
    }
}
