import QtQuick
import Palvora.Forms
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Why the settings of the account cannot be changed now, and the way to try again.
Column {
    width: parent ? parent.width : 0
    spacing: Theme.spaceS

    SettingsChoices { id: choices }
    ErrorBanner {
        width: parent.width
        text: choices.failure
    }
    AppButton {
        anchors.left: parent.left
        visible: choices.failure !== ""
        compact: true
        kind: AppButton.Neutral
        text: Texts.commonRetry
        onClicked: choices.reload()
    }
}
