import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: item

    required property string meetingUuid
    required property string title
    required property string displayId
    required property string joined
    required property string guest

    signal copyWanted()

    implicitHeight: contentItem.implicitHeight + 2 * Theme.spaceM
    horizontalPadding: Theme.spaceL
    verticalPadding: Theme.spaceM
    radius: Theme.radiusCard
    ringGap: -2
    text: title
    Accessible.description: [displayId, joined, guest].filter(part => part !== "").join(", ")

    contentItem: Item {
        implicitHeight: lines.height

        Rectangle {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            width: 44
            height: 44
            radius: Theme.radius
            color: Theme.primarySoft
            Icon {
                anchors.centerIn: parent
                name: "video-camera"
                color: Theme.primary
            }
        }
        Column {
            id: lines
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: arrow.left
            anchors.rightMargin: Theme.spaceM
            spacing: Theme.spaceXxs

            OutsideText {
                width: parent.width
                written: item.title
                font.weight: Font.DemiBold
            }
            Row {
                width: parent.width
                height: 24
                spacing: Theme.spaceXs

                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    width: Math.min(implicitWidth, parent.width - copy.width - parent.spacing)
                    text: "\u2066" + item.displayId + "\u2069"
                    soft: true
                    font.family: "monospace"
                    font.pixelSize: Theme.smallSize
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
                AppIconButton {
                    id: copy
                    anchors.verticalCenter: parent.verticalCenter
                    padding: Theme.spaceXs
                    iconName: "copy"
                    iconSize: 16
                    text: Texts.home_copyId
                    onClicked: item.copyWanted()
                }
            }
            AppText {
                width: parent.width
                text: item.joined
                soft: true
                font.pixelSize: Theme.smallSize
            }
            OutsideText {
                width: parent.width
                visible: text !== ""
                written: item.guest
                soft: true
                font.pixelSize: Theme.smallSize
                font.italic: true
            }
        }
        Icon {
            id: arrow
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "caret-right"
            size: 16
            color: Theme.textSoft
        }
    }
    background: CardGround { control: item }
}
