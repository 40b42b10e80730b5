import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A menu beside the control that opens it. An entry is {value, text} and, where it needs them,
// icon, enabled, barred, danger, checked, highlighted, note; {separator: true} draws a line and
// {section: "…"} a heading.
AnchoredPopup {
    id: menu

    property var entries: []
    // Stand above and below the entries and do not scroll with them.
    property Component header
    property Component footer
    property real minimumWidth: 112
    property real maximumWidth: 280

    signal selected(var value)

    // Shows nothing when there are no entries.
    function show(item: Item, list: var) {
        entries = list;
        if (entries.length > 0)
            openAt(item);
    }

    // Entries may change while people choose: the keyboard stays in its place.
    property int current: 0
    onEntriesChanged: if (visible) staying.call()
    property int openings: 0
    onAboutToShow: ++openings

    padding: Theme.spaceXs
    // Who was faster is on a row already.
    onOpened: if (!keys.rows(keys).some(row => row.activeFocus)) keys.step(1, Qt.PopupFocusReason)

    contentItem: MenuKeys {
        id: keys

        // In steps, so that menus of alike entries are equally wide.
        implicitWidth: Math.min(menu.maximumWidth, Math.max(menu.minimumWidth, Math.ceil(column.widest / 56) * 56))
        implicitHeight: head.height + column.implicitHeight + foot.height
        focus: true
        Unasked.owner: menu.openings
        Unasked.matter: menu.entries.map(entry => entry.text ?? "").join("\n")
        Accessible.role: Accessible.PopupMenu

        Later {
            id: staying
            onDue: rows.itemAt(menu.current)?.item.forceActiveFocus(Qt.OtherFocusReason)
        }
        Loader {
            id: head
            width: parent.width
            sourceComponent: menu.header
        }
        Flickable {
            id: list
            anchors.top: head.bottom
            anchors.bottom: foot.top
            width: parent.width
            contentHeight: column.implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentHeight > height
            clip: interactive
            // The menu moves with its control: in a list whenever a row above it goes.
            Unasked.owner: menu.openings
            Unasked.matter: menu.y
            Unasked.keys: false
            T.ScrollBar.vertical: AppScrollBar {}

            function show(row: Item) {
                const top = row.mapToItem(column, 0, 0).y;
                contentY = Math.max(Math.min(contentY, top), top + row.height - height);
            }

            Column {
                id: column

                property real widest: 0

                width: parent.width
                // Later: an entry whose width changes while it is made keeps a wrong height.
                onImplicitHeightChanged: measuring.call()
                Later {
                    id: measuring
                    onDue: {
                        let width = 0;
                        for (let i = 0; i < rows.count; ++i)
                            width = Math.max(width, rows.itemAt(i)?.implicitWidth ?? 0);
                        column.widest = width;
                    }
                }

                Repeater {
                    id: rows
                    model: menu.entries

                    Loader {
                        id: place

                        required property var modelData
                        required property int index

                        width: column.width
                        sourceComponent: modelData.separator ? line : modelData.section ? heading : entry
                        onImplicitWidthChanged: measuring.call()

                        Component {
                            id: line
                            MenuSeparator {}
                        }
                        Component {
                            id: heading
                            MenuHeading { text: place.modelData.section }
                        }
                        Component {
                            id: entry
                            MenuRow {
                                readonly property var value: place.modelData.value

                                text: place.modelData.text ?? ""
                                iconName: place.modelData.icon ?? ""
                                enabled: place.modelData.enabled ?? true
                                barred: place.modelData.barred ?? false
                                danger: place.modelData.danger ?? false
                                highlighted: place.modelData.highlighted ?? false
                                note: place.modelData.note ?? ""
                                tickable: place.modelData.checked !== undefined
                                ticked: place.modelData.checked ?? false
                                onActiveFocusChanged: {
                                    if (!activeFocus)
                                        return;
                                    menu.current = place.index;
                                    list.show(this);
                                }
                                onClicked: {
                                    menu.close();
                                    menu.selected(value);
                                }
                            }
                        }
                    }
                }
            }
        }
        Loader {
            id: foot
            anchors.bottom: parent.bottom
            width: parent.width
            sourceComponent: menu.footer
        }
    }
}
