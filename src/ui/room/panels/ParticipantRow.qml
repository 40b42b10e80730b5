import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.ParticipantMenu
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Somebody who is in the meeting.
PersonLine {
    id: row

    required property string identity
    required property string badge
    required property bool speaking
    required isPhone
    required property bool sharing
    required property bool handRaised
    required property bool microphoneOn
    required property bool cameraOn
    required property string microphoneTip
    required property string cameraTip

    property string meetingId

    signal microphonePressed()
    signal cameraPressed()

    // Tab stops at one row only; the arrow keys lead to the others. What has the keyboard cannot give
    // up its stop yet.
    readonly property int focusing: ListView.isCurrentItem || activeFocus ? Qt.TabFocus : Qt.NoFocus

    note: badge

    Sign {
        shown: row.sharing
        iconName: "room/screen_share"
        tint: Theme.success
        text: Texts.room_sharing
    }
    Sign {
        shown: row.handRaised
        iconName: "room/hand_raise"
        tint: Theme.warning
        text: Texts.room_raiseHand
    }
    MediaButton {
        device: Texts.room_microphone
        on: row.microphoneOn
        tip: row.microphoneTip
        onClicked: row.microphonePressed()
        contentItem: MicrophoneSign {
            on: row.microphoneOn
            speaking: row.speaking
        }
    }
    MediaButton {
        device: Texts.room_camera
        on: row.cameraOn
        tip: row.cameraTip
        onClicked: row.cameraPressed()
        contentItem: RoomMediaIcon {
            icon: row.cameraOn ? "assets/icons/room/video_on.svg" : "assets/icons/room/video_off.svg"
        }
    }
    ParticipantMenuButton {
        anchors.verticalCenter: parent.verticalCenter
        meetingId: row.meetingId
        identity: row.identity
        name: row.name
        tileStyle: false
        includeMediaItems: false
        focus: true
        focusPolicy: row.focusing
        horizontalPadding: Theme.spaceXs
    }

    component Sign: Item {
        property bool shown
        property alias iconName: glyph.name
        property alias tint: glyph.color
        property string text

        anchors.verticalCenter: parent.verticalCenter
        width: 28
        height: 32
        visible: shown
        Accessible.role: Accessible.Graphic
        Accessible.name: text

        Icon {
            id: glyph
            anchors.centerIn: parent
            name: ""
            size: 18
        }
        HoverHandler { id: pointer }
        AppToolTip {
            text: parent.text
            visible: pointer.hovered
        }
    }
    component MediaButton: Pressable {
        id: button

        required property string device
        required property bool on
        property string tip

        anchors.verticalCenter: parent.verticalCenter
        implicitWidth: 32
        implicitHeight: 32
        padding: Theme.spaceSign
        radius: 16
        ringGap: 0
        text: tip
        Unasked.matter: tip
        Unasked.once: true
        Unasked.owner: row.identity
        grave: !on
        // The tip says what a press does; who cannot see the picture needs to know how it stands.
        Accessible.name: device + ", " + row.name
        Accessible.description: tip
        Accessible.checkable: true
        Accessible.checked: on
        interactive: tip !== ""
        enabled: interactive
        focusPolicy: row.focusing
        background: Rectangle {
            radius: 16
            color: button.down ? Theme.pressed : button.hovered ? Theme.hover : "transparent"
        }
        ButtonTip { control: button }
    }
}
