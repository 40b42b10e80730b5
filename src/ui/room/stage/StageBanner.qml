import QtQuick
import QtQuick.Layouts
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// Says above the stage what it is about; what can be done with that stands at its end.
Rectangle {
    id: banner

    default property alias actions: end.data
    required property string icon
    required property string text
    // How many lines it may take.
    property int lines: 1
    property color tint: Theme.colorInk
    property string speaker
    property int people: 0

    radius: 10
    color: Qt.tint(Theme.roomTools, Qt.alpha(tint, 0.16))

    RowLayout {
        anchors.fill: parent
        anchors.leftMargin: Theme.spaceM
        anchors.rightMargin: Theme.spaceSign
        spacing: Theme.spaceS

        RoomIcon {
            icon: banner.icon
            size: 18
            color: banner.tint
        }
        AppText {
            Layout.fillWidth: true
            text: banner.text
            color: Theme.colorInk
            font.pixelSize: Theme.smallSize
            font.weight: Font.DemiBold
            wrapMode: banner.lines > 1 ? Text.WordWrap : Text.NoWrap
            maximumLineCount: banner.lines
            elide: Text.ElideRight
        }
        Rectangle {
            Layout.preferredWidth: voice.width + 16
            Layout.preferredHeight: 24
            visible: banner.speaker !== ""
            radius: 12
            color: Theme.speakingSign
            Row {
                id: voice
                anchors.centerIn: parent
                spacing: 5
                RoomIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: "assets/icons/room/speaking.svg"
                    size: 12
                    color: Theme.success
                }
                AppText {
                    width: Math.min(90, Math.ceil(implicitWidth))
                    text: banner.speaker
                    color: Theme.colorInk
                    font.pixelSize: Theme.tinySize
                    font.weight: Font.DemiBold
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
            }
        }
        Row {
            Layout.rightMargin: Theme.spaceSign
            visible: banner.people > 0
            spacing: Theme.spaceXs
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "users"
                size: 16
                color: Theme.colorInkSoft
            }
            AppText {
                text: banner.people
                color: Theme.colorInkSoft
                font.pixelSize: Theme.captionSize
            }
        }
        Row {
            id: end
            spacing: Theme.spaceXs
        }
    }
}
