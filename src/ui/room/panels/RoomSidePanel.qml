import QtQuick
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The frame of a panel of the meeting room: a line with its title and its buttons, the body, and
// perhaps a foot. A body that is longer than the panel scrolls by itself.
DockedPanelShell {
    id: panel

    required property string title
    property bool hasBack: false
    property Component headerAction
    property Component footer
    default property alias body: holder.data
    // How high the body would like to be, where a sheet need not be higher; 0 for as high as it can.
    property real bodyHeight: 0

    signal backRequested()
    signal closeRequested()

    // Brings whoever comes with keys to the first control of the body, as soon as there is one. After
    // the mouse nobody would see the keyboard there.
    function enter() {
        arriving = true;
        entering.call();
    }
    property bool arriving: false

    implicitHeight: bodyHeight > 0 ? Math.max(240, header.height + bodyHeight + foot.height + 8) : 0
    Accessible.role: Accessible.Pane
    Accessible.name: title

    Item {
        id: header
        width: parent.width
        height: 45

        AppIconButton {
            id: back
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            iconName: "arrow-left"
            tint: Theme.text
            text: Texts.commonBack
            visible: panel.hasBack
            onClicked: panel.backRequested()
        }
        AppText {
            anchors.left: back.visible ? back.right : parent.left
            anchors.leftMargin: back.visible ? Theme.spaceXs : Theme.spaceL
            anchors.right: action.left
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            text: panel.title
            font.weight: Font.Medium
            elide: Text.ElideRight
            wrapMode: Text.NoWrap
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        Loader {
            id: action
            anchors.right: cross.left
            anchors.rightMargin: item ? Theme.spaceXs : 0
            anchors.verticalCenter: parent.verticalCenter
            sourceComponent: panel.headerAction
        }
        AppIconButton {
            id: cross
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            iconName: "x"
            tint: Theme.text
            text: Texts.commonClose
            onClicked: panel.closeRequested()
        }
        AppDivider {
            anchors.bottom: parent.bottom
            width: parent.width
        }
    }
    FocusScope {
        id: holder
        anchors.top: header.bottom
        anchors.bottom: foot.top
        width: parent.width
        focus: true
        onActiveFocusChanged: if (activeFocus) panel.enter()

        Later {
            id: entering
            onDue: {
                panel.arriving = holder.activeFocus && LastInput.focusReason() === Qt.TabFocusReason;
                if (!panel.arriving)
                    return;
                const reached = holder.Window.activeFocusItem;
                if (reached.activeFocusOnTab) {
                    reached.focusReason = Qt.TabFocusReason;
                    panel.arriving = false;
                    return;
                }
                const first = holder.nextItemInFocusChain(true);
                for (let around = first; around; around = around.parent)
                    if (around === holder)
                        first.forceActiveFocus(Qt.TabFocusReason);
            }
        }
        Connections {
            target: panel.arriving ? holder.Window.window : null
            function onActiveFocusItemChanged() {
                entering.call();
            }
        }
    }
    Loader {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        sourceComponent: panel.footer
    }
}
