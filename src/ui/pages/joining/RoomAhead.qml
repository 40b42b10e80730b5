import QtQuick

// Reads the meeting's screen in while the user still waits or looks at himself, so that it opens at
// once.
QtObject {
    id: ahead

    property bool active: true
    property var parts: []

    function read() {
        if (active && parts.length === 0)
            parts = ["Room/MeetingRoomPage", "RoomStage/RoomStage", "RoomBar/MeetingControlsBar", "RoomReactions/ReactionsOverlay", "Joining/JoiningIndicator", "Joining/InAppNotificationOverlay"].map(part => Qt.createComponent(`../${part}.qml`, Component.Asynchronous, ahead));
    }

    onActiveChanged: read()
    Component.onCompleted: read()
}
