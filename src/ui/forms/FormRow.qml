import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A caption with its control: at the end of the line, or after a column of captions that are all
// `captionWidth` wide. Where there is no room the control stands below.
Item {
    id: row

    required property string text
    // The control says the text as its own name: screen readers do not read it twice.
    property bool named: false
    // A line of explanation.
    property string note
    property bool optional: false
    property real captionWidth: 0
    // The caption stands above the control, like that of a text field.
    property bool above: false
    // The control has several lines; the caption stands beside the first.
    property bool tall: false
    property real horizontalPadding: 0
    property real verticalPadding: Theme.spaceM
    default property alias control: holder.data

    readonly property real room: width - 2 * horizontalPadding
    readonly property real gap: Theme.spaceXl
    readonly property real needed: captionWidth > 0 ? captionWidth : Math.min(140, measure.implicitWidth)
    readonly property bool stacked: above || needed + gap + holder.width > room

    implicitWidth: 320
    implicitHeight: 2 * verticalPadding + (stacked ? caption.height + Theme.spaceS + holder.height
                                                   : Math.max(caption.height, holder.height))

    AppText {
        id: measure
        visible: false
        text: title.text
        wrapMode: Text.NoWrap
        font: title.font
    }
    Column {
        id: caption
        anchors.left: parent.left
        anchors.leftMargin: row.horizontalPadding
        y: row.stacked ? row.verticalPadding : row.tall ? row.verticalPadding + (Theme.controlHeight - height) / 2 : (row.height - height) / 2
        width: row.stacked ? row.room : row.captionWidth > 0 ? row.captionWidth : row.room - holder.width - row.gap
        spacing: Theme.spaceXxs

        AppText {
            id: title
            width: parent.width
            text: row.optional ? row.text + " " + Texts.meeting_optional : row.text
            font.weight: Font.Medium
            Accessible.ignored: row.named
        }
        AppText {
            width: parent.width
            text: row.note
            visible: text !== ""
            soft: true
            font.pixelSize: Theme.smallSize
        }
    }
    Item {
        id: holder
        // Not with anchors: changing sides, they would hold both at once and stretch it.
        readonly property real start: row.stacked ? row.horizontalPadding
                                    : row.captionWidth > 0 ? row.horizontalPadding + row.captionWidth + row.gap
                                    : row.width - row.horizontalPadding - width
        x: Texts.rightToLeft ? row.width - start - width : start
        y: row.stacked ? caption.y + caption.height + Theme.spaceS : (row.height - height) / 2
        width: childrenRect.width
        height: childrenRect.height
    }
}
