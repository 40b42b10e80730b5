import QtQuick
import QtQuick.Templates as T
import Palvora.Navigation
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

    AnchoredPopup {
        id: menu

        contentItem: Item {
            implicitWidth: 256
            implicitHeight: panel.height

            Column {
                id: panel
                width: parent.width

                Column {
                    width: parent.width
                    padding: 16
                    topPadding: 8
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
                AppDivider { width: parent.width }
                Repeater {
                    model: [
                        { icon: "profile/edit_profile", label: Texts.profileEditProfile, location: "/profile/edit" },
                        { icon: "profile/change_password",
                          label: button.user.hasPassword ? Texts.profileChangePassword : Texts.profileSetPassword,
                          location: "/profile/change-password" },
                        { icon: "meetings/menu_delete", label: Texts.deleteAccountTitle, danger: true, begins: true,
                          location: "/profile/delete-account" },
                        { icon: "profile/logout", label: Texts.profileLogout, danger: true, location: "" }
                    ]

                    AppListRow {
                        id: row
                        required property var modelData

                        width: panel.width
                        implicitHeight: 40
                        text: modelData.label
                        leading: Icon {
                            name: row.modelData.icon
                            size: 16
                            color: row.modelData.danger ? Theme.error : Theme.text
                        }
                        onClicked: {
                            menu.close();
                            if (modelData.location !== "")
                                Navigator.push(modelData.location);
                            else
                                button.confirmLogout();
                        }
                    }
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
