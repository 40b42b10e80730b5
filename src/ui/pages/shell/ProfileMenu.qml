import QtQuick
import Palvora.Navigation
import Palvora.Pages.Profile
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The user's picture; behind it, who he is and what he can do with his account.
Pressable {
    id: button

    required property HomeShellModel user

    text: Texts.profileTitle
    implicitWidth: 40
    implicitHeight: 40
    radius: width / 2
    menuOpen: menu.visible
    Accessible.role: Accessible.ButtonMenu
    onClicked: menu.openAt(button)

    contentItem: UserAvatar {
        radius: 18
        initials: button.user.initials
        pictureUrl: button.user.pictureUrl
        borderColor: Theme.border
    }
    ButtonTip { control: button }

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

    AnchoredMenu {
        id: menu

        // Beside the button, not over the picture it belongs to.
        x: Texts.rightToLeft ? anchor.x + anchor.width - 46 - width : anchor.x + 46
        y: Math.max(8, Math.min(anchor.y, window.height - height - 8))
        minimumWidth: 256

        entries: [
            { value: () => ProfileDialogs.openEditProfile(button), text: Texts.profileEditProfile, icon: "profile/edit_profile" },
            { value: () => ProfileDialogs.openChangePassword(button), icon: "profile/change_password",
              text: button.user.hasPassword ? Texts.profileChangePassword : Texts.profileSetPassword },
            { separator: true },
            { value: () => Navigator.push("/profile/delete-account"), text: Texts.deleteAccountTitle,
              icon: "meetings/menu_delete", danger: true },
            { value: () => button.confirmLogout(), text: Texts.profileLogout, icon: "profile/logout", danger: true }
        ]
        onSelected: action => action()

        header: Column {
            topPadding: Theme.spaceS
            spacing: Theme.spaceXxs

            AppText {
                x: Theme.spaceM
                width: parent.width - 2 * x
                text: button.user.fullName || Texts.commonUser
                font.weight: Font.DemiBold
                elide: Text.ElideRight
                maximumLineCount: 2
            }
            AppText {
                x: Theme.spaceM
                width: parent.width - 2 * x
                text: button.user.email
                visible: text !== ""
                soft: true
                font.pixelSize: Theme.captionSize
                wrapMode: Text.NoWrap
                elide: Text.ElideMiddle
            }
            MenuSeparator {
                width: parent.width
            }
        }
        footer: button.user.version !== "" ? version : null

        readonly property Component version: Column {
            MenuSeparator {
                width: parent.width
            }
            AppText {
                width: parent.width
                topPadding: Theme.spaceXxs
                bottomPadding: Theme.spaceXs
                text: "v" + button.user.version
                soft: true
                font.pixelSize: Theme.captionSize
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
}
