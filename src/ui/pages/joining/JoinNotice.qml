import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Something to know about the devices, which keeps nobody from joining.
Rectangle {
    id: notice

    property alias text: label.text
    default property alias more: column.data

    implicitHeight: column.height + 2 * Theme.spaceM
    radius: Theme.radiusCard
    color: Theme.warningSoft
    border.width: 1
    border.color: Qt.alpha(Theme.warning, 0.35)
    visible: text !== ""
    Spoken.news: text

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceM
        y: Theme.spaceM
        name: "warning"
        color: Theme.warning
    }
    Column {
        id: column
        anchors.left: sign.right
        anchors.leftMargin: Theme.spaceS
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceM
        y: Theme.spaceM
        spacing: Theme.spaceS

        AppText {
            id: label
            width: parent.width
            lineHeight: 1.3
        }
    }
}
