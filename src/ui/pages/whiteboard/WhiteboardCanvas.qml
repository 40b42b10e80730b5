import QtQuick

// The shared board, as large as it fits into its place.
Item {
    required property string meetingId
}
