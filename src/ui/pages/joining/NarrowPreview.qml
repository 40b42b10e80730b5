import QtQuick
import Palvora.Devices
import Palvora.Forms
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The camera above the buttons; the devices have a page of their own.
FormPage {
    id: page

    required property PreMeetingModel model

    logo: false
    framed: false
    maximumWidth: 560
    title: model.title !== "" ? model.title : Texts.room_chooseAvOption
    onSubmitted: model.join()

    CameraView {
        width: parent.width
        height: 269
        radius: Theme.radiusSheet
        on: page.model.cameraOn
        offText: Texts.room_cameraTurnedOff

        OwnName { name: page.model.ownName }
        JoinNotice {
            anchors.left: parent.left
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: 10
            text: page.model.notice
        }
    }
    Item { width: 1; height: 16 }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: switches.width + 24
        height: 52
        radius: 26
        color: Theme.roomTile

        MediaSwitches {
            id: switches
            anchors.centerIn: parent
            model: page.model
        }
    }
    Item { width: 1; height: page.low ? 20 : 32 }
    FormActions {
        width: parent.width
        flat: true
        text: page.model.startsMeeting ? Texts.meeting_startMeeting : Texts.room_join
        busy: page.model.joining
        onAccepted: page.model.join()
        onCancelled: page.model.leave()
    }
    Item { width: 1; height: 12 }
    AppButton {
        anchors.horizontalCenter: parent.horizontalCenter
        kind: AppButton.Text
        iconName: "gear-six"
        text: Texts.room_deviceSettings
        onClicked: page.model.openDeviceSettings()
    }
}
