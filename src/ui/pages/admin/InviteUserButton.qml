import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppButton {
    height: parent.height
    compact: true
    iconName: "user-plus"
    text: Theme.wide ? Texts.adminInviteUser : Texts.commonAdd
    onClicked: Modals.show(Qt.resolvedUrl("InviteUserDialog.qml"), {}, undefined)
}
