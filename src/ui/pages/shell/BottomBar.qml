import QtQuick
import Palvora.Navigation
import Palvora.Pages.Shell
import Palvora.Theme
import Palvora.Widgets

Rectangle {
    id: bar

    required property HomeShellModel shell
    readonly property int here: shell.barBranch(Navigator.branch)

    color: Theme.surface

    AppDivider {
        width: parent.width
    }
    Row {
        anchors.fill: parent

        Repeater {
            id: tabs
            model: bar.shell.barPlaces

            Pressable {
                id: tab

                required property shellPlace modelData
                readonly property bool selected: modelData.branch === bar.here
                readonly property color ink: selected ? Theme.selectedInk : Theme.textSoft

                width: bar.width / tabs.count
                height: bar.height
                ringGap: -Theme.spaceXs
                text: modelData.text
                Accessible.role: Accessible.PageTab
                Accessible.selected: selected
                onClicked: Navigator.goBranch(modelData.branch)

                contentItem: Item {
                    Column {
                        anchors.centerIn: parent
                        spacing: Theme.spaceXs

                        Icon {
                            anchors.horizontalCenter: parent.horizontalCenter
                            name: tab.selected ? tab.modelData.iconHere : tab.modelData.icon
                            size: 24
                            color: tab.ink
                        }
                        AppText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            text: tab.text
                            color: tab.ink
                            font.pixelSize: Theme.captionSize
                            font.weight: Font.DemiBold
                        }
                    }
                }
            }
        }
    }
}
