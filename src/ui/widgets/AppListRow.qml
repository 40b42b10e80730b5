import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// A row of a list: something at the start, a title with a line below it, something at the end.
T.ItemDelegate {
    id: control

    property string subtitle
    property string iconName
    property Component leading
    property Component trailing
    property bool chosen: false
    property bool interactive: true
    property ThemeColors colors: Theme

    implicitWidth: 280
    implicitHeight: Math.max(subtitle === "" ? 48 : 60, row.implicitHeight + topPadding + bottomPadding)
    horizontalPadding: 16
    verticalPadding: 10
    font.pixelSize: Theme.bodySize
    hoverEnabled: interactive
    focusPolicy: interactive ? Qt.StrongFocus : Qt.NoFocus
    Accessible.name: text
    Accessible.description: subtitle
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        enabled: control.interactive
        cursorShape: Qt.PointingHandCursor
    }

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
                color: control.chosen ? control.colors.primary : control.colors.textSoft
            }
        }
        Column {
            id: texts
            anchors.left: start.right
            anchors.leftMargin: start.item ? 12 : 0
            anchors.right: end.left
            anchors.rightMargin: end.item ? 12 : 0
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            AppText {
                width: parent.width
                text: control.text
                color: control.chosen ? control.colors.primary : control.colors.text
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
                colors: control.colors
                font.pixelSize: Theme.smallSize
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
        color: control.chosen ? control.colors.primarySoft
             : control.interactive && (control.hovered || control.down) ? control.colors.hover : "transparent"
        FocusRing { control: control; colors: control.colors; anchors.margins: 0; radius: Theme.radius }
    }
}
