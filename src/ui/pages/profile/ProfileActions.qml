import QtQuick
import QtQuick.Layouts
import Palvora.Pages.Auth
import Palvora.Theme
import Palvora.Widgets

// Saves the form, or leaves it as it was.
AuthActions {
    id: actions

    required property string saveLabel
    required property string leaveLabel
    required property bool busy
    property bool danger: false

    signal saved()
    signal cancelled()

    width: parent.width

    AuthPrimaryButton {
        Layout.fillWidth: true
        Layout.preferredWidth: 194
        Layout.preferredHeight: 48
        visible: !actions.danger
        text: actions.saveLabel
        busy: actions.busy
        onClicked: actions.saved()
    }
    AppButton {
        Layout.fillWidth: true
        Layout.preferredWidth: 194
        Layout.preferredHeight: 48
        Layout.minimumWidth: implicitWidth
        visible: actions.danger
        kind: AppButton.Danger
        radius: Theme.radiusCard
        font.pixelSize: Theme.bodySize
        text: actions.saveLabel
        busy: actions.busy
        onClicked: actions.saved()
    }
    AuthOutlineButton {
        Layout.fillWidth: true
        Layout.preferredWidth: 194
        Layout.preferredHeight: 48
        enabled: !actions.busy
        text: actions.leaveLabel
        onClicked: actions.cancelled()
    }
}
