import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Prices by the month or by the year, with what the year saves.
Row {
    id: toggle

    required property bool annual
    required property string saving

    signal chosen(bool annual)

    spacing: Theme.spaceS

    AppChip {
        text: Texts.plan_monthly
        chosen: !toggle.annual
        onClicked: toggle.chosen(false)
    }
    AppChip {
        text: Texts.plan_annual
        chosen: toggle.annual
        onClicked: toggle.chosen(true)
    }
    AppBadge {
        anchors.verticalCenter: parent.verticalCenter
        text: toggle.saving
        tone: AppBadge.Success
        visible: text !== ""
    }
}
