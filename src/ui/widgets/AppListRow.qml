import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A row of a list: something at the start, a title with a line below it, something at the end.
Pressable {
    id: control

    property string subtitle
    // More for what explains something.
    property int subtitleLines: 2
    property string iconName
    property Component leading
    property Component trailing
    property bool chosen: false

    implicitWidth: 280
    implicitHeight: Math.max(subtitle === "" ? 48 : 60, row.implicitHeight + topPadding + bottomPadding)
    horizontalPadding: Theme.spaceL
    verticalPadding: 10
    font.pixelSize: Theme.bodySize
    ringGap: 0
    Accessible.role: interactive ? Accessible.Button : Accessible.ListItem
    Accessible.description: subtitle
    Accessible.selectable: chosen
    Accessible.selected: chosen

    contentItem: Item {
        id: row
        implicitHeight: Math.max(texts.implicitHeight, start.height, end.height)

        Loader {
            id: start
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            sourceComponent: control.leading ? control.leading : control.iconName !== "" ? picture : null
        }
        Component {
            id: picture
            Icon {
                name: control.iconName
                color: control.chosen ? Theme.primary : Theme.textSoft
            }
        }
        Column {
            id: texts
            anchors.left: start.right
            anchors.leftMargin: start.item ? 12 : 0
            anchors.right: end.left
            anchors.rightMargin: end.item ? 12 : 0
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXxs

            AppText {
                width: parent.width
                text: Outside.line(control.text, 200)
                color: control.chosen ? Theme.primary : Theme.text
                font.pixelSize: control.font.pixelSize
                font.weight: Font.Medium
                wrapMode: Text.Wrap
                maximumLineCount: 2
                elide: Text.ElideRight
            }
            AppText {
                width: parent.width
                text: control.subtitle
                visible: text !== ""
                soft: true
                font.pixelSize: Theme.smallSize
                maximumLineCount: control.subtitleLines
                elide: Text.ElideRight
            }
        }
        Loader {
            id: end
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            sourceComponent: control.trailing
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.chosen ? Theme.selected
             : !control.interactive ? "transparent"
             : control.down ? Theme.pressed : control.hovered ? Theme.hover : "transparent"
    }
}
