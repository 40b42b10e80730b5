import QtQuick
import QtQuick.Templates as T
import Palvora.Navigation
import Palvora.Pages.Profile
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The user's picture; behind it, who he is and what he can do with his account.
T.Button {
    id: button

    required property HomeShellModel user

    text: Texts.profileTitle
    implicitWidth: 40
    implicitHeight: 40
    Accessible.role: Accessible.ButtonMenu
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()
    onClicked: menu.openAt(button)

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: UserAvatar {
        radius: 18
        initials: button.user.initials
        pictureUrl: button.user.pictureUrl
        borderColor: Theme.border
    }
    background: Rectangle {
        radius: width / 2
        color: "transparent"
        FocusRing {
            control: button
        }
    }
    AppToolTip {
        text: button.text
        visible: button.hovered && !menu.visible
    }

    function confirmLogout() {
        Modals.confirm({
            title: Texts.profileLogout,
            body: Texts.profileLogoutConfirm,
            confirmLabel: Texts.profileLogout,
            kind: AppModalKind.Destructive
        }, confirmed => {
            if (confirmed === true)
                button.user.logout();
        });
    }

    component Divider: Item {
        width: panel.width
        height: 9
        AppDivider {
            width: parent.width
            anchors.verticalCenter: parent.verticalCenter
        }
    }
    component Entry: AppListRow {
        id: row
        property bool danger: false

        signal chosen()

        width: panel.width
        implicitHeight: 40
        leading: Component {
            Icon {
                name: row.icon.name
                size: 16
                color: row.danger ? "#FF0000" : Theme.text
            }
        }
        onClicked: {
            menu.close();
            chosen();
        }
    }

    AnchoredPopup {
        id: menu

        // Beside the button, not over the picture it belongs to.
        x: Texts.rightToLeft ? anchor.x + anchor.width - 46 - width : anchor.x + 46
        y: Math.max(8, Math.min(anchor.y, window.height - height - 8))

        contentItem: FocusScope {
            implicitWidth: 256
            implicitHeight: panel.height

            Column {
                id: panel
                width: parent.width

                Column {
                    width: parent.width
                    padding: 16
                    topPadding: 8
                    bottomPadding: 8
                    spacing: 2

                    AppText {
                        width: parent.width - 32
                        text: button.user.fullName || Texts.commonUser
                        font.weight: Font.DemiBold
                        elide: Text.ElideRight
                        maximumLineCount: 2
                    }
                    AppText {
                        width: parent.width - 32
                        text: button.user.email
                        visible: text !== ""
                        soft: true
                        font.pixelSize: Theme.captionSize
                        wrapMode: Text.NoWrap
                        elide: Text.ElideMiddle
                    }
                }
                Divider {}
                Entry {
                    icon.name: "profile/edit_profile"
                    text: Texts.profileEditProfile
                    onChosen: ProfileDialogs.openEditProfile(button)
                }
                Entry {
                    icon.name: "profile/change_password"
                    text: button.user.hasPassword ? Texts.profileChangePassword : Texts.profileSetPassword
                    onChosen: ProfileDialogs.openChangePassword(button)
                }
                Divider {}
                Entry {
                    icon.name: "meetings/menu_delete"
                    danger: true
                    text: Texts.deleteAccountTitle
                    onChosen: Navigator.push("/profile/delete-account")
                }
                Entry {
                    icon.name: "profile/logout"
                    danger: true
                    text: Texts.profileLogout
                    onChosen: button.confirmLogout()
                }
                AppText {
                    width: parent.width
                    topPadding: 8
                    visible: button.user.version !== ""
                    text: "v" + button.user.version
                    soft: true
                    font.pixelSize: Theme.captionSize
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }
    }
}
