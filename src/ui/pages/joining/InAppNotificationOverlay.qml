import QtQuick
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A notification along the top of the meeting's stage. Without one, presses reach the stage.
Item {
    id: overlay

    InAppNotificationModel { id: model }

    readonly property string news: model.shown ? model.title + "\n" + model.text : ""

    Unasked.matter: news
    Spoken.news: news
    implicitHeight: model.shown ? banner.height : 0
    opacity: model.shown ? 1 : 0
    visible: opacity > 0
    clip: height < banner.height
    Behavior on implicitHeight { NumberAnimation { duration: Theme.slow; easing.type: Easing.OutCubic } }
    Behavior on opacity { NumberAnimation { duration: Theme.slow } }

    Rectangle {
        id: banner

        Theme.ofMeeting: true
        width: parent.width
        height: words.height + 2 * Theme.spaceM
        radius: Theme.radiusCard
        color: Theme.popup
        border.width: 1
        border.color: Theme.popupBorder

        MouseArea {
            anchors.fill: parent
        }
        Column {
            id: words
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceL
            anchors.right: close.left
            y: Theme.spaceM
            spacing: Theme.spaceXxs

            AppText {
                width: parent.width
                text: model.title
                visible: text !== ""
                font.weight: Font.DemiBold
            }
            AppText {
                width: parent.width
                text: model.text
                visible: text !== ""
                soft: true
                maximumLineCount: 2
                elide: Text.ElideRight
            }
        }
        AppIconButton {
            id: close
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceXs
            anchors.verticalCenter: parent.verticalCenter
            iconName: "x"
            text: Texts.commonClose
            onClicked: model.dismiss()
        }
    }
}
