import QtQuick
import Palvora.Invite
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A form that invites people.
Window {
    id: window

    property bool large: false
    property bool atBottom: false

    visible: true
    color: content.Theme.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true

    Flickable {
        id: content
        objectName: "page"
        anchors.fill: parent
        anchors.bottomMargin: save.height

        Column {
            x: Theme.spaceXl
            y: window.atBottom ? content.height - height - Theme.spaceXl : Theme.spaceXl
            width: content.width - 2 * x
            spacing: Theme.spaceL

            InviteField {
                width: parent.width
                large: window.large
                label: Texts.meeting_inviteLabel
                placeholderText: Texts.meeting_inviteHint
                model: InviteModel { objectName: "people" }
            }
        }
    }
    AppButton {
        id: save
        anchors.bottom: parent.bottom
        height: 64
        text: Texts.commonSave
    }
    AppOverlay { page: content }
}
