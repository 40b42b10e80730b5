import QtQuick
import Palvora.Theme

// What stands in the place of content: a sign, a title, a line of explanation, one way on.
Item {
    id: view

    required property string title
    property string message
    property string actionLabel
    property bool actionEnabled: true
    property Component sign

    signal action()

    implicitWidth: 360
    implicitHeight: column.implicitHeight + 48

    Column {
        id: column
        anchors.centerIn: parent
        width: Math.min(420, parent.width - 48)

        Loader {
            anchors.horizontalCenter: parent.horizontalCenter
            sourceComponent: view.sign
        }
        Item { width: 1; height: 16 }
        AppText {
            width: parent.width
            text: view.title
            font.pixelSize: Theme.labelSize
            font.weight: Font.DemiBold
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            topPadding: Theme.spaceS
            text: view.message
            visible: text !== ""
            soft: true
            lineHeight: 1.35
            horizontalAlignment: Text.AlignHCenter
        }
        Item { width: 1; height: 16; visible: button.visible }
        AppButton {
            id: button
            anchors.horizontalCenter: parent.horizontalCenter
            kind: AppButton.Secondary
            compact: true
            text: view.actionLabel
            visible: text !== ""
            enabled: view.actionEnabled
            onClicked: view.action()
        }
    }
}
