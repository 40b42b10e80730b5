import QtQuick
import QtQuick.Layouts
import Palvora.RoomKit
import Palvora.Widgets

// Says above the stage what it is about; what can be done with that stands at its end.
Rectangle {
    id: banner

    default property alias actions: end.data
    required property string icon
    required property string text
    property color tint: "#FFFFFF"
    property string speaker
    property int people: 0

    radius: 10
    color: Qt.tint("#262626", Qt.alpha(tint, 0.16))

    RowLayout {
        anchors.fill: parent
        anchors.leftMargin: 12
        anchors.rightMargin: 6
        spacing: 8

        RoomIcon {
            icon: banner.icon
            size: 18
            color: Qt.lighter(banner.tint, 1.3)
        }
        AppText {
            Layout.fillWidth: true
            text: banner.text
            color: "#FFFFFF"
            font.pixelSize: 13
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        Rectangle {
            Layout.preferredWidth: voice.width + 16
            Layout.preferredHeight: 24
            visible: banner.speaker !== ""
            radius: 12
            color: "#06530C"
            Row {
                id: voice
                anchors.centerIn: parent
                spacing: 5
                RoomIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: "assets/icons/room/speaking.svg"
                    size: 12
                    color: "#86EFAC"
                }
                AppText {
                    width: Math.min(90, Math.ceil(implicitWidth))
                    text: banner.speaker
                    color: "#FFFFFF"
                    font.pixelSize: 11
                    font.weight: Font.DemiBold
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
            }
        }
        Row {
            Layout.rightMargin: 6
            visible: banner.people > 0
            spacing: 4
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "users"
                size: 16
                color: "#B3FFFFFF"
            }
            AppText {
                text: banner.people
                color: "#B3FFFFFF"
                font.pixelSize: 12
            }
        }
        Row {
            id: end
            spacing: 4
        }
    }
}
