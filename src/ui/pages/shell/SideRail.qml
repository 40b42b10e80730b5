import QtQuick
import Palvora.Navigation
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Rectangle {
    id: rail

    required property HomeShellModel user

    // The plan's page is not open in the desktop program.
    readonly property var items: [
        { branch: 0, icon: "nav/home", label: Texts.navHome },
        { branch: 1, icon: "nav/meetings", label: Texts.dash_meetings },
        { branch: 2, icon: "nav/reports", label: Texts.nav_reports },
        { branch: 6, icon: "nav/host", label: Texts.hosts_title, adminOnly: true },
        { branch: 4, icon: "nav/settings", label: Texts.settingsTitle }
    ]

    color: Theme.surface

    Rectangle {
        anchors.right: parent.right
        width: 1
        height: parent.height
        color: Theme.border
    }
    Item {
        id: logo
        width: parent.width
        height: 92

        Picture {
            anchors.centerIn: parent
            asset: "assets/brand/hlogo.svg"
            height: 42
        }
    }
    Column {
        anchors.top: logo.bottom
        anchors.left: parent.left
        anchors.right: parent.right
        anchors.margins: 12
        anchors.topMargin: 0
        spacing: 4

        Repeater {
            model: rail.items.filter(item => !item.adminOnly || rail.user.isAdmin)

            RailTile {
                required property var modelData

                width: parent.width
                text: modelData.label
                icon.name: modelData.icon
                selected: Navigator.branch === modelData.branch
                onClicked: Navigator.goBranch(modelData.branch)
            }
        }
    }
    Row {
        anchors.left: parent.left
        anchors.bottom: parent.bottom
        anchors.margins: 16
        spacing: 12

        ProfileMenu {
            user: rail.user
        }
        NotificationBell {
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}
