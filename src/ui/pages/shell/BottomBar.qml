import QtQuick
import QtQuick.Templates as T
import Palvora.Navigation
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Rectangle {
    id: bar

    readonly property var items: [
        { branch: 0, icon: "nav/home_light", chosen: "nav/home_bold", label: Texts.navHome },
        { branch: 1, icon: "nav_meetings", chosen: "nav/meetings_bold", label: Texts.dash_meetings },
        { branch: 5, icon: "nav/settings_light", chosen: "nav/settings_bold", label: Texts.settingsTitle }
    ]
    // Pages without a place of their own here count as Home.
    readonly property int current: Math.max(0, items.findIndex(item => item.branch === Navigator.branch))

    color: Theme.surface

    Rectangle {
        width: parent.width
        height: 1
        color: Theme.border
    }
    Row {
        anchors.fill: parent

        Repeater {
            model: bar.items

            T.Button {
                id: tab
                required property var modelData
                required property int index
                readonly property bool selected: index === bar.current

                width: bar.width / bar.items.length
                height: bar.height
                text: modelData.label
                Accessible.role: Accessible.PageTab
                Accessible.selected: selected
                Keys.onReturnPressed: clicked()
                Keys.onEnterPressed: clicked()
                onClicked: Navigator.goBranch(modelData.branch)

                contentItem: Item {
                    Column {
                        anchors.centerIn: parent
                        spacing: 4

                        Icon {
                            anchors.horizontalCenter: parent.horizontalCenter
                            name: tab.selected ? tab.modelData.chosen : tab.modelData.icon
                            size: 24
                            color: tab.selected ? Theme.primary : Theme.textSoft
                        }
                        AppText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            text: tab.text
                            color: tab.selected ? Theme.primary : Theme.textSoft
                            font.pixelSize: Theme.captionSize
                            font.weight: Font.DemiBold
                        }
                    }
                }
                background: Rectangle {
                    radius: Theme.radius
                    color: "transparent"
                    FocusRing {
                        control: tab
                        anchors.margins: 4
                    }
                }
            }
        }
    }
}
