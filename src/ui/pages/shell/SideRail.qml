import QtQuick
import Palvora.Navigation
import Palvora.Pages.Shell
import Palvora.Theme
import Palvora.Widgets

Rectangle {
    id: rail

    required property HomeShellModel shell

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
        anchors.margins: Theme.spaceM
        anchors.topMargin: 0
        spacing: Theme.spaceXs

        Repeater {
            model: rail.shell.railPlaces

            RailTile {
                required property shellPlace modelData

                width: parent.width
                place: modelData
                here: Navigator.branch === place.branch
                onClicked: Navigator.goBranch(place.branch)
            }
        }
    }
    Row {
        anchors.left: parent.left
        anchors.bottom: parent.bottom
        anchors.margins: Theme.spaceL
        spacing: Theme.spaceM

        ProfileMenu {
            user: rail.shell
        }
        NotificationBell {
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}
