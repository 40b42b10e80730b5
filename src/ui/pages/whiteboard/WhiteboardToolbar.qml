import QtQuick

// The tools beside the board (vertical) or below it.
Item {
    required property string meetingId
    property bool vertical: true
}
