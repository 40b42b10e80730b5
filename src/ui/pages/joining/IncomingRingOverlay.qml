import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A call, over everything else in the window until it is answered or over.
AppPopup {
    id: overlay

    readonly property bool wide: Theme.wide

    IncomingRingModel { id: ring }

    component Answer: Pressable {
        id: answer

        required property string iconName
        required property color fill

        implicitWidth: 96
        implicitHeight: 64 + 10 + label.implicitHeight
        radius: Theme.radiusCard

        contentItem: Item {
            Rectangle {
                id: disc
                anchors.horizontalCenter: parent.horizontalCenter
                width: 64
                height: 64
                radius: 32
                color: answer.down ? Qt.darker(answer.fill, 1.2) : answer.hovered ? Qt.lighter(answer.fill, 1.1) : answer.fill

                Icon {
                    anchors.centerIn: parent
                    name: answer.iconName
                    size: 28
                    color: Theme.colorInk
                }
            }
            AppText {
                id: label
                anchors.top: disc.bottom
                anchors.topMargin: 10
                width: parent.width
                text: answer.text
                color: Theme.colorInk
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }

    Theme.ofMeeting: true
    visible: ring.ringing
    unasked: true
    ofPage: false
    dismissible: false
    z: 900
    padding: 0
    anchors.centerIn: parent
    width: !parent ? 0 : wide ? Math.min(420, parent.width - 48) : parent.width
    height: !parent ? 0 : wide ? card.implicitHeight + 64 : parent.height
    T.Overlay.modal: Rectangle {
        color: Theme.pictureDim
    }
    background: Rectangle {
        color: AppColors.primaryDark
        radius: overlay.wide ? 20 : 0
    }

    contentItem: Item {
        // It is still in sight for a moment when the call is over.
        Spoken.news: ring.ringing ? [Texts.ringIncomingCall, ring.title, ring.meeting].join("\n") : ""

        Column {
            id: card
            x: 24
            y: overlay.wide ? 32 : Math.max(32, parent.height / 8)
            width: parent.width - 48

            AppText {
                width: parent.width
                text: Texts.ringIncomingCall
                color: Theme.colorInk
                horizontalAlignment: Text.AlignHCenter
            }
            Item { width: 1; height: 28 }
            UserAvatar {
                anchors.horizontalCenter: parent.horizontalCenter
                radius: overlay.wide ? 40 : 52
                initials: ring.initials
            }
            AppText {
                width: parent.width
                topPadding: Theme.spaceLl
                text: ring.title
                color: Theme.colorInk
                font.pixelSize: 20
                font.weight: Font.DemiBold
                horizontalAlignment: Text.AlignHCenter
            }
            AppText {
                width: parent.width
                topPadding: Theme.spaceS
                visible: text !== ""
                text: ring.meeting
                color: Theme.colorInk
                font.pixelSize: Theme.labelSize
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 2
                elide: Text.ElideRight
            }
            Item {
                width: 1
                height: overlay.wide ? 32 + answers.height : 0
            }
        }
        Row {
            id: answers
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: overlay.wide ? 32 : 48
            spacing: 64

            Answer {
                iconName: "phone-disconnect-fill"
                fill: Theme.decline
                text: Texts.ringDecline
                onClicked: ring.decline()
            }
            Answer {
                iconName: "phone-fill"
                fill: Theme.accept
                text: Texts.ringAccept
                onClicked: ring.accept()
            }
        }
    }
}
