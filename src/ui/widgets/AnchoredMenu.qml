import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// A menu beside the control that opens it. An entry is {value, text} and, where it needs them,
// icon, enabled, danger, checked, or {separator: true}.
AnchoredPopup {
    id: menu

    property var entries: []

    signal selected(var value)

    // Shows nothing when there are no entries.
    function show(item: Item, list: var) {
        entries = list;
        if (entries.length > 0)
            openAt(item);
    }

    function step(from: int, by: int, reason: int) {
        const count = rows.count;
        for (let i = 1; i <= count; ++i) {
            const row = rows.itemAt(((from + i * by) % count + count) % count);
            if (row.usable) {
                row.forceActiveFocus(reason);
                return;
            }
        }
    }

    onOpened: step(-1, 1, Qt.PopupFocusReason)

    contentItem: Flickable {
        // In steps, so that menus of alike entries are equally wide.
        implicitWidth: Math.min(280, Math.max(112, Math.ceil(column.widest / 56) * 56))
        implicitHeight: column.implicitHeight
        contentHeight: column.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        clip: interactive
        Accessible.role: Accessible.PopupMenu
        T.ScrollBar.vertical: AppScrollBar { colors: menu.colors }

        Column {
            id: column

            property real widest: 0

            width: parent.width
            onImplicitHeightChanged: measure()
            function measure() {
                let width = 0;
                for (let i = 0; i < rows.count; ++i)
                    width = Math.max(width, rows.itemAt(i)?.implicitWidth ?? 0);
                widest = width;
            }

            Repeater {
                id: rows
                model: menu.entries

                T.AbstractButton {
                    id: row

                    required property int index
                    required property var modelData
                    readonly property bool separator: modelData.separator ?? false
                    readonly property bool usable: !separator && enabled
                    readonly property color ink: modelData.danger ? menu.colors.error : menu.colors.text

                    width: column.width
                    implicitWidth: Math.ceil(label.implicitWidth) + (sign.visible ? 30 : 0) + (tick.visible ? 30 : 0)
                                   + leftPadding + rightPadding
                    implicitHeight: separator ? 9 : Math.max(40, Math.ceil(label.height) + 18)
                    onImplicitWidthChanged: column.measure()
                    horizontalPadding: 16
                    enabled: !separator && (modelData.enabled ?? true)
                    text: modelData.text ?? ""
                    Accessible.name: text
                    Accessible.role: separator ? Accessible.Separator : Accessible.MenuItem
                    Accessible.checkable: modelData.checked !== undefined
                    Accessible.checked: modelData.checked ?? false

                    onClicked: {
                        menu.close();
                        menu.selected(modelData.value);
                    }
                    Keys.onReturnPressed: clicked()
                    Keys.onEnterPressed: clicked()
                    Keys.onDownPressed: menu.step(index, 1, Qt.TabFocusReason)
                    Keys.onUpPressed: menu.step(index, -1, Qt.TabFocusReason)
                    Keys.onTabPressed: menu.step(index, 1, Qt.TabFocusReason)
                    Keys.onBacktabPressed: menu.step(index, -1, Qt.TabFocusReason)

                    HoverHandler {
                        cursorShape: Qt.PointingHandCursor
                    }

                    contentItem: Item {
                        Row {
                            id: face
                            anchors.verticalCenter: parent.verticalCenter
                            anchors.left: parent.left
                            spacing: 12
                            opacity: row.enabled ? 1 : 0.45
                            visible: !row.separator

                            Icon {
                                id: sign
                                anchors.verticalCenter: parent.verticalCenter
                                name: row.modelData.icon ?? ""
                                visible: name !== ""
                                size: 18
                                color: row.modelData.danger ? menu.colors.error : menu.colors.textSoft
                            }
                            AppText {
                                id: label
                                anchors.verticalCenter: parent.verticalCenter
                                width: Math.min(Math.ceil(implicitWidth), row.availableWidth - (sign.visible ? 30 : 0) - (tick.visible ? 30 : 0))
                                text: row.text
                                color: row.ink
                            }
                            Item {
                                id: tick
                                anchors.verticalCenter: parent.verticalCenter
                                width: 18
                                height: 18
                                visible: row.modelData.checked !== undefined
                                Icon {
                                    name: "check"
                                    size: 18
                                    color: menu.colors.primary
                                    visible: row.modelData.checked ?? false
                                }
                            }
                        }
                    }
                    background: Item {
                        Rectangle {
                            anchors.fill: parent
                            color: menu.colors.hover
                            visible: !row.separator && (row.hovered || row.activeFocus)
                        }
                        Rectangle {
                            width: 3
                            height: parent.height
                            anchors.left: parent.left
                            color: menu.colors.primary
                            visible: row.visualFocus
                        }
                        Rectangle {
                            width: parent.width
                            height: 1
                            anchors.verticalCenter: parent.verticalCenter
                            color: menu.colors.border
                            visible: row.separator
                        }
                    }
                }
            }
        }
    }
}
