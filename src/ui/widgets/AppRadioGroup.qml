import QtQuick
import Palvora.Theme

// One of a few, all in sight. An option is {value, text}, and where it cannot be chosen
// {enabled: false, reason}. The group shows `value` and asks for another one with chosen(); the
// arrows move between the options.
Flow {
    id: group

    property var options: []
    property var value
    // What is chosen here.
    property string name

    signal chosen(var value)

    function step(from: int, by: int) {
        for (let i = 1; i < buttons.count; ++i) {
            const next = buttons.itemAt((from + i * by + buttons.count) % buttons.count);
            if (!next.available)
                continue;
            next.forceActiveFocus(Qt.TabFocusReason);
            chosen(next.modelData.value);
            return;
        }
    }

    // As wide as one line, where there is room for it.
    readonly property real lineWidth: {
        let width = -spacing;
        for (let i = 0; i < buttons.count; ++i)
            width += (buttons.itemAt(i)?.implicitWidth ?? 0) + spacing;
        return Math.max(0, width);
    }

    width: lineWidth
    spacing: Theme.spaceL
    Accessible.role: Accessible.Grouping
    Accessible.name: name

    Repeater {
        id: buttons
        model: group.options

        Pressable {
            id: option

            required property var modelData
            required property int index
            readonly property bool available: modelData.enabled ?? true
            readonly property bool ticked: group.value === modelData.value
            readonly property int forward: mirrored ? -1 : 1

            text: modelData.text
            implicitWidth: Math.ceil(label.implicitWidth) + dot.width + Theme.spaceS
            implicitHeight: 28
            radius: Theme.radiusS
            rapid: true
            interactive: available
            // Where nothing is chosen, the first option leads into the group.
            focusPolicy: !available ? Qt.NoFocus
                       : ticked || (index === 0 && !group.options.some(other => other.value === group.value)) ? Qt.StrongFocus
                       : Qt.ClickFocus
            opacity: available ? 1 : 0.45
            Accessible.role: Accessible.RadioButton
            Accessible.checkable: true
            Accessible.checked: ticked
            Accessible.description: modelData.reason ?? ""
            onClicked: if (available && !ticked) group.chosen(modelData.value)
            Keys.onLeftPressed: group.step(index, -forward)
            Keys.onRightPressed: group.step(index, forward)
            Keys.onUpPressed: group.step(index, -1)
            Keys.onDownPressed: group.step(index, 1)

            contentItem: Item {
                RadioDot {
                    id: dot
                    anchors.left: parent.left
                    anchors.verticalCenter: parent.verticalCenter
                    ticked: option.ticked
                    hovered: option.hovered && option.available
                }
                AppText {
                    id: label
                    anchors.left: dot.right
                    anchors.leftMargin: Theme.spaceS
                    anchors.verticalCenter: parent.verticalCenter
                    text: option.text
                    wrapMode: Text.NoWrap
                }
            }
            HandCursor {
                id: pointer
                shown: option.available
            }
            AppToolTip {
                text: option.modelData.reason ?? ""
                visible: text !== "" && pointer.hovered
            }
        }
    }
}
