import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Tabs with a line under the open one. The arrow keys move between them.
FocusScope {
    id: tabs

    required property var labels
    // How much is behind each tab; nothing is said of none.
    property var counts: []
    property int currentIndex: 0
    readonly property bool crowded: row.width > width

    signal chosen(int index)

    implicitWidth: row.implicitWidth
    implicitHeight: 44
    Accessible.role: Accessible.PageTabList

    function choose(index: int) {
        if (index < 0 || index >= labels.length)
            return;
        buttons.itemAt(index).forceActiveFocus(Qt.TabFocusReason);
        if (index === currentIndex)
            return;
        currentIndex = index;
        chosen(index);
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.border
    }
    onCurrentIndexChanged: showing.call()
    onWidthChanged: showing.call()
    Later {
        id: showing
        onDue: view.show(buttons.itemAt(tabs.currentIndex))
    }
    // Leads to the tabs that are out of sight.
    component More: AppIconButton {
        required property int by

        x: by < 0 ? 0 : tabs.width - width
        anchors.verticalCenter: parent.verticalCenter
        padding: Theme.spaceXs
        iconSize: 16
        iconName: (by < 0) === Texts.rightToLeft ? "caret-right" : "caret-left"
        text: ""
        visible: tabs.crowded
        enabled: by < 0 ? !view.atXBeginning : !view.atXEnd
        focusPolicy: Qt.NoFocus
        Accessible.ignored: true
        onClicked: view.move(by * view.width / 2)
    }
    More { id: back; by: -1 }
    More { by: 1 }
    WheelHandler {
        enabled: tabs.crowded
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        orientation: Qt.Vertical
        onWheel: event => view.move((Texts.rightToLeft ? 1 : -1) * event.angleDelta.y / 2)
    }
    Flickable {
        id: view

        // Room for the ring around a tab.
        readonly property real rim: Theme.spaceXs

        // Its neighbours, too, as far as there is room.
        function show(tab: Item) {
            if (tab)
                contentX = Math.max(0, Math.min(contentWidth - width, row.x + tab.x + (tab.width - width) / 2));
        }

        function move(by: real) {
            contentX = Math.max(0, Math.min(contentWidth - width, contentX + by));
        }

        anchors.fill: parent
        anchors.margins: -rim
        anchors.leftMargin: tabs.crowded ? back.width : -rim
        anchors.rightMargin: anchors.leftMargin
        contentWidth: row.width + 2 * rim
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentWidth > width
        clip: interactive
        onContentWidthChanged: showing.call()

        Row {
            id: row
            x: view.rim + (Texts.rightToLeft ? Math.max(0, view.width - 2 * view.rim - width) : 0)
            y: view.rim
            spacing: Theme.spaceXl

            Repeater {
                id: buttons
                model: tabs.labels

                Pressable {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool open: index === tabs.currentIndex

                    radius: Theme.radiusS
                    ringGap: view.rim
                    implicitWidth: Math.ceil(label.implicitWidth) + (badge.visible ? badge.width + Theme.spaceS : 0)
                    implicitHeight: 44
                    focusPolicy: open ? Qt.StrongFocus : Qt.ClickFocus
                    focus: open
                    text: modelData
                    Accessible.role: Accessible.PageTab
                    Accessible.selected: open
                    onClicked: tabs.choose(index)
                    Keys.onLeftPressed: tabs.choose(index + (mirrored ? 1 : -1))
                    Keys.onRightPressed: tabs.choose(index + (mirrored ? -1 : 1))

                    contentItem: Item {
                        AppText {
                            id: label
                            anchors.left: parent.left
                            anchors.verticalCenter: parent.verticalCenter
                            text: tab.text
                            color: tab.open ? Theme.primary : tab.hovered ? Theme.text : Theme.textSoft
                            font.weight: Font.DemiBold
                            wrapMode: Text.NoWrap
                        }
                        AppBadge {
                            id: badge
                            anchors.left: label.right
                            anchors.leftMargin: Theme.spaceS
                            anchors.verticalCenter: parent.verticalCenter
                            text: tabs.counts[tab.index] ?? 0
                            visible: text !== "0"
                        }
                    }
                    background: Rectangle {
                        color: "transparent"
                        radius: Theme.radiusS
                        Rectangle {
                            anchors.bottom: parent.bottom
                            width: parent.width
                            height: 2
                            radius: 1
                            color: Theme.primary
                            visible: tab.open
                        }
                    }
                }
            }
        }
    }
}
