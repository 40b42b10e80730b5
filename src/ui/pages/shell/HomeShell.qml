import QtQuick
import Palvora.Navigation
import Palvora.Pages.Shell
import Palvora.Theme

// The frame around the signed-in area: a rail at the side of a wide window, a bar below a narrow one.
FocusScope {
    id: shell
    readonly property bool wide: Theme.wide

    HomeShellModel {
        id: account
    }

    Keys.onBackPressed: event => {
        event.accepted = Navigator.branch !== 0;
        if (event.accepted)
            Navigator.goBranch(0);
    }

    Loader {
        id: rail
        active: shell.wide
        width: active ? 220 : 0
        height: parent.height
        anchors.left: parent.left
        sourceComponent: SideRail {
            shell: account
        }
    }
    Item {
        anchors.left: rail.right
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.bottom: bar.top

        Repeater {
            model: Navigator.branches

            PageHost {
                required property int pageKey
                readonly property bool shown: pageKey === Navigator.branch

                anchors.fill: parent
                visible: shown
                enabled: shown
                focus: shown
            }
        }
    }
    Loader {
        id: bar
        active: !shell.wide
        height: active ? 64 : 0
        anchors.left: parent.left
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        sourceComponent: BottomBar {
            shell: account
        }
    }
}
