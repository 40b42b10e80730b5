import QtQuick
import QtQuick.Templates as T
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A list that is searched while one types. Up and Down move in it, Enter chooses.
AnchoredPopup {
    id: control

    required property Choices choices

    readonly property real rowHeight: 36

    signal picked(var value)

    // Beside a closed box, perhaps with the first letter typed on it.
    function openBeside(box: Item, typed: string) {
        choices.query = "";
        implicitHeight = Math.min(320, field.fieldHeight + 3 * Theme.spaceXs + list.count * rowHeight);
        choices.query = typed;
        field.text = typed;
        implicitWidth = Math.max(box.width, 220);
        openAt(box);
        // In its window, where it may have been turned round: that leads a list back to its beginning.
        mark();
        field.forceActiveFocus(Qt.TabFocusReason);
    }
    function mark() {
        list.currentIndex = field.shown.trim() === "" ? choices.row : 0;
        list.positionViewAtIndex(Math.max(0, list.currentIndex), ListView.Center);
    }
    function choose(row: int) {
        const chosen = choices.valueAt(row);
        if (chosen === undefined)
            return;
        close();
        picked(chosen);
    }

    padding: Theme.spaceXs

    contentItem: FocusScope {
        focus: true

        AppTextField {
            id: field
            width: parent.width
            focus: true
            fieldHeight: 36
            iconName: "magnifying-glass"
            placeholderText: Texts.adminSearchHint
            maximumLength: 100
            onShownChanged: {
                control.choices.query = shown;
                control.mark();
            }
            onAccepted: control.choose(list.currentIndex)

            Keys.onPressed: event => {
                const moves = { [Qt.Key_Down]: 1, [Qt.Key_Up]: -1, [Qt.Key_PageDown]: 8, [Qt.Key_PageUp]: -8 };
                if (!(event.key in moves))
                    return;
                event.accepted = true;
                list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + moves[event.key]));
            }
        }
        ListView {
            id: list
            anchors.top: field.bottom
            anchors.topMargin: Theme.spaceXs
            anchors.bottom: parent.bottom
            width: parent.width
            clip: true
            model: control.choices
            boundsBehavior: Flickable.StopAtBounds
            highlightMoveDuration: 0
            T.ScrollBar.vertical: AppScrollBar {}
            Accessible.role: Accessible.List
            HeardRow { row: control.opened ? list.currentItem : null }

            AppText {
                width: parent.width
                padding: Theme.spaceM
                text: list.count > 0 ? "" : Texts.common_noMatches
                soft: true
                Spoken.news: text
            }

            delegate: T.ItemDelegate {
                id: row

                required property int index
                required text
                readonly property bool chosen: index === control.choices.row

                width: ListView.view.width
                height: control.rowHeight
                horizontalPadding: Theme.spaceM
                focusPolicy: Qt.NoFocus
                Accessible.selectable: true
                Accessible.selected: chosen
                onClicked: control.choose(index)

                contentItem: Item {
                    AppText {
                        anchors.left: parent.left
                        anchors.right: tick.left
                        height: parent.height
                        text: row.text
                        color: row.chosen ? Theme.primary : Theme.text
                        font.weight: row.chosen ? Font.DemiBold : Font.Normal
                        elide: Text.ElideRight
                        wrapMode: Text.NoWrap
                    }
                    Icon {
                        id: tick
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        name: "check"
                        size: 16
                        color: Theme.primary
                        visible: row.chosen
                    }
                }
                background: Rectangle {
                    radius: Theme.radiusS
                    color: row.hovered || row.ListView.isCurrentItem ? Theme.hover : "transparent"
                }
            }
        }
    }
}
