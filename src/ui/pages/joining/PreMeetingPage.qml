import QtQuick
import Palvora.Frames
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The last stop before a meeting: camera, microphone and devices, and the button that leads in.
PlainPage {
    id: page

    required property string meetingId
    property alias starting: entry.starting

    // What comes then says itself.
    title: entry.preparing ? Texts.room_preparingDevices : entry.blockTitle
    Keys.onEscapePressed: entry.leave()

    PreMeetingModel {
        id: entry
        meetingId: page.meetingId
    }
    RoomAhead {
        active: !entry.preparing && entry.blockTitle === ""
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.surface
    }
    LoadingStateView {
        anchors.fill: parent
        visible: entry.preparing
        title: Texts.room_preparingDevices
        message: Texts.room_checkingDeviceAccess
    }
    Loader {
        anchors.fill: parent
        active: entry.blockTitle !== ""
        focus: active
        sourceComponent: ErrorStateView {
            title: entry.blockTitle
            message: entry.blockText
            actionLabel: Texts.commonGoBack
            onAction: entry.leave()
        }
    }
    Loader {
        anchors.fill: parent
        active: !entry.preparing && entry.blockTitle === ""
        focus: active
        sourceComponent: Theme.wide ? wide : narrow
        // A second Enter on the page before does not lead past this one.
        onLoaded: item.Unasked.begin()
    }
    Component {
        id: wide
        WidePreview {
            model: entry
        }
    }
    Component {
        id: narrow
        NarrowPreview {
            model: entry
        }
    }
}
