import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Who writes, and when.
Item {
    id: heading

    required property bool own
    required property bool direct
    required property string name
    required property string initials
    required property string time

    implicitHeight: own ? 20 : 24

    PersonMark {
        anchors.left: parent.left
        anchors.top: parent.top
        visible: !heading.own
        initials: heading.initials
    }
    Row {
        anchors.left: heading.own ? undefined : parent.left
        anchors.leftMargin: 38
        anchors.right: heading.own ? parent.right : undefined
        anchors.top: parent.top
        spacing: Theme.spaceS

        AppText {
            visible: !heading.own
            width: Math.min(Math.ceil(implicitWidth), heading.width - 38 - time.width - 8)
            text: heading.name
            color: heading.direct ? Theme.directInk : Theme.text
            font.pixelSize: Theme.captionSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        AppText {
            id: time
            text: heading.time
            soft: true
            font.pixelSize: Theme.captionSize
            wrapMode: Text.NoWrap
        }
    }
}
