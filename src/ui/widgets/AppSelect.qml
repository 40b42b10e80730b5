import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// One of a list, in a box like a text field. The list is a model with `textRole`, or plain texts.
Column {
    id: control

    property alias model: box.model
    property alias textRole: box.textRole
    property alias valueRole: box.valueRole
    property alias currentIndex: box.currentIndex
    property alias currentValue: box.currentValue
    property alias currentText: box.currentText
    property alias box: box
    property string label
    // What screen readers call it, where the label stands elsewhere.
    property string name: label
    property string errorText
    property string helpText
    // What stands in it while there is nothing to choose.
    property string emptyText
    property string iconName
    property real fieldHeight: Theme.controlHeight

    signal activated(int index)

    function indexOfValue(value: var): int {
        return box.indexOfValue(value);
    }

    width: 280

    FieldLabel {
        width: parent.width
        text: control.label
    }
    T.ComboBox {
        id: box

        width: parent.width
        height: control.fieldHeight
        leftPadding: Theme.spaceL
        rightPadding: Theme.spaceL
        font.pixelSize: Theme.bodySize
        opacity: enabled ? 1 : 0.6
        Accessible.name: [control.name, displayText].filter(part => part !== "").join(", ")
        Accessible.description: control.errorText
        Spoken.current: displayText
        onActivated: index => control.activated(index)
        // As Space does; while it is open, Enter chooses.
        Keys.onPressed: event => {
            event.accepted = !popup.visible && [Qt.Key_Return, Qt.Key_Enter].includes(event.key);
            if (event.accepted)
                popup.open();
        }
        // The press that has opened it does not choose, too.
        Keys.onReleased: event => {
            event.accepted = !pressed && [Qt.Key_Return, Qt.Key_Enter].includes(event.key);
        }

        HandCursor {}

        contentItem: Item {
            Icon {
                id: sign
                anchors.left: parent.left
                anchors.verticalCenter: parent.verticalCenter
                name: control.iconName
                visible: name !== ""
                color: Theme.textSoft
            }
            AppText {
                anchors.left: sign.visible ? sign.right : parent.left
                anchors.leftMargin: sign.visible ? 10 : 0
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceXl
                height: parent.height
                text: box.count > 0 ? box.displayText : control.emptyText
                elide: Text.ElideMiddle  // devices of one card differ at their end
                wrapMode: Text.NoWrap
            }
            Icon {
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                name: "caret-down"
                size: 16
                color: Theme.textSoft
            }
        }
        background: FieldFrame {
            active: box.activeFocus || box.popup.visible
            wrong: control.errorText !== ""
            hovered: box.hovered
        }
        delegate: T.ItemDelegate {
            id: option

            required property int index

            width: ListView.view.width
            height: 36
            leftPadding: Theme.spaceM
            rightPadding: Theme.spaceM
            text: box.textAt(index)
            highlighted: box.highlightedIndex === index
            Accessible.selectable: true
            Accessible.selected: index === box.currentIndex
            contentItem: Item {
                AppText {
                    anchors.left: parent.left
                    anchors.right: tick.left
                    height: parent.height
                    text: option.text
                    color: option.index === box.currentIndex ? Theme.primary : Theme.text
                    font.weight: option.index === box.currentIndex ? Font.DemiBold : Font.Normal
                    elide: Text.ElideMiddle
                    wrapMode: Text.NoWrap
                }
                Icon {
                    id: tick
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    name: "check"
                    size: 16
                    color: Theme.primary
                    visible: option.index === box.currentIndex
                }
            }
            background: Rectangle {
                radius: Theme.radiusS
                color: option.highlighted ? Theme.hover : "transparent"
            }
        }
        popup: PlainPopup {
            y: box.height + Theme.spaceXs
            width: box.width
            height: Math.min(contentItem.implicitHeight + 2 * padding, 304)
            margins: Theme.spaceS
            padding: Theme.spaceXs
            // A press beside it only closes it, as with a menu.
            modal: true
            dim: false
            closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
            contentItem: ListView {
                id: options
                implicitHeight: contentHeight
                clip: true
                model: box.delegateModel
                currentIndex: box.highlightedIndex
                boundsBehavior: Flickable.StopAtBounds
                T.ScrollBar.vertical: AppScrollBar {}
                HeardRow { row: box.popup.visible ? options.currentItem : null }
            }
            background: PopupSurface {}
            enter: Transition {
                NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick }
            }
        }
    }
    FieldNote {
        width: parent.width
        error: control.errorText
        help: control.helpText
    }
}
