import QtQuick
import Palvora.Theme

// The files of a message: pictures together, then the others one below another.
Column {
    id: files

    required property real maximumWidth
    required property var attachments
    required property string meetingId
    required property color ink
    required property color softInk
    required property color accent

    // Drawings are opened like documents: they can contain anything.
    readonly property var pictures: attachments.filter(one => isPhoto(one.mimeType))
    readonly property var others: attachments.filter(one => !isPhoto(one.mimeType))

    function isPhoto(mimeType: string): bool {
        return mimeType.startsWith("image/") && !mimeType.startsWith("image/svg");
    }

    width: Math.min(236, maximumWidth)
    spacing: Theme.spaceSign

    Loader {
        id: grid
        active: files.pictures.length > 0
        visible: active && !blank
        readonly property bool blank: item?.blank ?? false
        sourceComponent: PictureGrid {
            width: files.width
            pictures: files.pictures
            meetingId: files.meetingId
        }
    }
    Repeater {
        model: grid.blank ? files.attachments : files.others

        Loader {
            id: place

            required property var modelData

            sourceComponent: modelData.mimeType.startsWith("video/") ? video
                           : modelData.mimeType.startsWith("audio/") ? audio : file

            Component {
                id: video
                VideoFile {
                    width: files.width
                    attachment: place.modelData
                    meetingId: files.meetingId
                }
            }
            Component {
                id: audio
                AudioFile {
                    width: files.width
                    attachment: place.modelData
                    meetingId: files.meetingId
                    softInk: files.softInk
                    accent: files.accent
                }
            }
            Component {
                id: file
                FileChip {
                    width: files.width
                    attachment: place.modelData
                    meetingId: files.meetingId
                    ink: files.ink
                    softInk: files.softInk
                    accent: files.accent
                }
            }
        }
    }
}
