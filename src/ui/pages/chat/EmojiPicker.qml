import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// All emoji in their groups.
FocusScope {
    id: picker

    property int group: 0

    signal picked(string emoji)

    component Choice: Pressable {
        id: choice

        property bool selected: false

        radius: Theme.radius
        ringGap: 0
        contentItem: EmojiText {
            text: choice.text
            size: Math.round(choice.height * 0.6)
        }
        background: Rectangle {
            radius: choice.radius
            color: choice.selected ? Theme.field : choice.hovered || choice.activeFocus ? Theme.hover : "transparent"
        }
    }

    function showGroup(index: int) {
        group = index;
        grid.positionViewAtBeginning();
    }

    // One stop for the Tab key; the arrows move between them.
    Row {
        id: tabs

        function step(by: int) {
            const next = picker.group + (Texts.rightToLeft ? -by : by);
            if (next < 0 || next >= groups.count)
                return;
            picker.showGroup(next);
            groups.itemAt(next).forceActiveFocus(Qt.TabFocusReason);
        }

        width: parent.width
        Keys.onLeftPressed: step(-1)
        Keys.onRightPressed: step(1)

        Repeater {
            id: groups
            model: picker.visible ? Emoji.groups : []

            Choice {
                required property var modelData
                required property int index

                width: tabs.width / Emoji.groups.length
                height: 34
                text: modelData[0]
                selected: picker.group === index
                focusPolicy: selected ? Qt.TabFocus : Qt.NoFocus
                Accessible.role: Accessible.PageTab
                Accessible.selected: selected
                onClicked: picker.showGroup(index)
            }
        }
    }
    GridView {
        id: grid
        anchors.top: tabs.bottom
        anchors.topMargin: Theme.spaceXs
        anchors.bottom: parent.bottom
        width: parent.width
        cellWidth: width / Math.max(1, Math.floor(width / 40))
        cellHeight: 40
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: true
        focus: true
        activeFocusOnTab: true
        model: picker.visible ? Emoji.groups[picker.group] : []
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: Choice {
            required property string modelData

            width: grid.cellWidth
            height: grid.cellHeight
            text: modelData
            focus: GridView.isCurrentItem
            focusPolicy: Qt.NoFocus
            onClicked: picker.picked(modelData)
        }
    }
}
