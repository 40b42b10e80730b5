import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Chat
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

    Row {
        id: tabs
        width: parent.width

        Repeater {
            model: picker.visible ? Emoji.groups : []

            Choice {
                required property var modelData
                required property int index

                width: tabs.width / Emoji.groups.length
                height: 34
                text: modelData[0]
                selected: picker.group === index
                Accessible.role: Accessible.PageTab
                onClicked: {
                    picker.group = index;
                    grid.positionViewAtBeginning();
                }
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
