import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The other ways on, below a form: a question with its link, and one more link. They share a line
// when there is room.
Item {
    id: footer

    required property string question
    required property string answer
    required property string other

    signal answered()
    signal otherChosen()

    readonly property bool oneLine: first.implicitWidth + second.implicitWidth + 16 <= width

    implicitHeight: oneLine ? first.height : first.height + 12 + second.height

    Row {
        id: first
        // Apart on a wide page, together in the middle of a narrow one.
        readonly property real start: footer.Theme.wide ? 0 : (footer.width - width - second.width - 16) / 2
        x: !footer.oneLine ? (footer.width - width) / 2 : mirrored ? footer.width - width - start : start
        readonly property bool mirrored: LayoutMirroring.enabled
        spacing: Theme.spaceSign

        AppText {
            // The blank at its end is the row's spacing.
            text: footer.question.trim()
            soft: true
            wrapMode: Text.NoWrap
        }
        AppLink {
            font.weight: Font.DemiBold
            text: footer.answer
            onClicked: footer.answered()
        }
    }
    AppLink {
        id: second
        font.weight: Font.DemiBold
        readonly property real start: footer.width - width - first.start
        x: !footer.oneLine ? (footer.width - width) / 2 : first.mirrored ? footer.width - width - start : start
        y: footer.oneLine ? 0 : first.height + 12
        text: footer.other
        onClicked: footer.otherChosen()
    }
}
