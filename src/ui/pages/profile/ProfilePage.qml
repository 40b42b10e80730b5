import QtQuick
import Palvora.Frames
import Palvora.Navigation
import Palvora.Pages.Profile
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who is signed in, and the way to everything that can be set: the settings of a narrow window.
PlainPage {
    id: page

    title: Texts.profileTitle

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL

    ProfileModel { id: profile }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageScroll {
        id: view
        anchors.fill: parent
        contentHeight: column.height + 2 * column.y

        Column {
            id: column
            x: (view.width - width) / 2
            y: Theme.spaceXl
            width: Math.min(view.width - 2 * page.margin, 640)
            spacing: Theme.spaceXl

            PageHeading { title: page.title }
            SectionCard {
                AppListRow {
                    width: parent.width
                    text: profile.fullName || Texts.commonUser
                    subtitle: profile.email
                    onClicked: ProfileDialogs.openEditProfile(page)
                    leading: UserAvatar {
                        radius: 28
                        initials: profile.initials
                        pictureUrl: profile.pictureUrl
                    }
                    trailing: Icon {
                        name: "pencil-simple"
                        color: Theme.textSoft
                    }
                }
            }
            SectionCard {
                title: Texts.settings_sectionAccount

                ProfileEntry {
                    iconName: "user"
                    text: Texts.settings_myProfile
                    onClicked: ProfileDialogs.openEditProfile(page)
                }
                ProfileEntry {
                    iconName: "lock-key"
                    text: profile.hasPassword ? Texts.profileChangePassword : Texts.profileSetPassword
                    onClicked: ProfileDialogs.openChangePassword(page)
                }
                ProfileEntry {
                    iconName: "users"
                    text: Texts.settingsContacts
                    onClicked: Navigator.push("/profile/contacts")
                }
            }
            SectionCard {
                title: Texts.settings_sectionPreferences

                ProfileEntry {
                    iconName: "gear-six"
                    text: Texts.settings_tabGeneral
                    onClicked: Navigator.push("/settings/general")
                }
                ProfileEntry {
                    iconName: "video-camera"
                    text: Texts.settings_tabAudioVideo
                    onClicked: Navigator.push("/settings/audio-video")
                }
                ProfileEntry {
                    iconName: "bell"
                    text: Texts.nav_notifications
                    onClicked: Navigator.push("/profile/notifications")
                }
                ProfileEntry {
                    iconName: "globe"
                    text: Texts.settingsAppearance
                    onClicked: Navigator.push("/profile/appearance")
                }
            }
            SectionCard {
                title: Texts.settings_sectionAbout

                ProfileEntry {
                    iconName: "shield-check"
                    text: Texts.footer_privacyPolicy
                    onClicked: profile.openPrivacyPolicy()
                }
                AppListRow {
                    width: parent.width
                    interactive: false
                    iconName: "info"
                    text: Texts.footer_appVersion
                    trailing: AppText {
                        text: profile.version === "" ? "" : "v" + profile.version
                        soft: true
                    }
                }
            }
            SectionCard {
                AppListRow {
                    width: parent.width
                    iconName: "sign-out"
                    text: Texts.profileLogout
                    onClicked: page.confirmLogout()
                }
                AppListRow {
                    width: parent.width
                    iconName: "trash"
                    text: Texts.deleteAccountTitle
                    onClicked: Navigator.push("/profile/delete-account")
                }
            }
        }
    }

    function confirmLogout() {
        Modals.confirm({
            title: Texts.profileLogout,
            body: Texts.profileLogoutConfirm,
            confirmLabel: Texts.profileLogout,
            kind: AppModalKind.Destructive
        }, confirmed => {
            if (confirmed === true)
                profile.logout();
        });
    }
}
