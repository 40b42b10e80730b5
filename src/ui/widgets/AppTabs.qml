import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// Tabs with a line under the open one. The arrow keys move between them.
FocusScope {
    id: tabs

    required property var labels
    property int currentIndex: 0
    property ThemeColors colors: Theme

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
        color: tabs.colors.border
    }
    Flickable {
        anchors.fill: parent
        contentWidth: row.width
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentWidth > width
        clip: interactive

        Row {
            id: row
            spacing: 24

            Repeater {
                id: buttons
                model: tabs.labels

                T.AbstractButton {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool open: index === tabs.currentIndex

                    implicitWidth: Math.ceil(label.implicitWidth)
                    implicitHeight: 44
                    focusPolicy: open ? Qt.StrongFocus : Qt.ClickFocus
                    focus: open
                    text: modelData
                    Accessible.role: Accessible.PageTab
                    Accessible.name: text
                    Accessible.selected: open
                    onClicked: tabs.choose(index)
                    Keys.onLeftPressed: tabs.choose(index + (mirrored ? 1 : -1))
                    Keys.onRightPressed: tabs.choose(index + (mirrored ? -1 : 1))

                    HoverHandler {
                        cursorShape: Qt.PointingHandCursor
                    }

                    contentItem: AppText {
                        id: label
                        text: tab.text
                        color: tab.open ? tabs.colors.primary : tab.hovered ? tabs.colors.text : tabs.colors.textSoft
                        font.weight: Font.DemiBold
                        wrapMode: Text.NoWrap
                    }
                    background: Rectangle {
                        color: "transparent"
                        radius: Theme.radiusS
                        Rectangle {
                            anchors.bottom: parent.bottom
                            width: parent.width
                            height: 2
                            radius: 1
                            color: tabs.colors.primary
                            visible: tab.open
                        }
                        FocusRing { control: tab; colors: tabs.colors; anchors.margins: 0; radius: Theme.radiusS }
                    }
                }
            }
        }
    }
}
