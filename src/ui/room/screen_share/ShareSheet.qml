import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What can be done with the own share: answers "change" or "stop".
Column {
    id: sheet

    signal finished(var answer)

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceXs
    Accessible.role: Accessible.Dialog
    Accessible.name: Texts.room_presentingOwnScreen

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 36
        height: 4
        radius: 2
        color: Theme.borderStrong
        visible: !Theme.wide
    }
    AppText {
        width: parent.width
        bottomPadding: Theme.spaceM
        text: Texts.room_presentingOwnScreen
        font.pixelSize: Theme.titleSize
        font.weight: Font.DemiBold
        horizontalAlignment: Text.AlignHCenter
    }
    AppListRow {
        width: parent.width
        focus: true
        iconName: "arrows-clockwise"
        text: Texts.room_switchScreen
        subtitle: Texts.room_switchScreenSubtitle
        onClicked: sheet.finished("change")
    }
    AppListRow {
        width: parent.width
        text: Texts.room_stopSharing
        leading: Icon {
            name: "stop-circle"
            color: Theme.error
        }
        onClicked: sheet.finished("stop")
    }
}
