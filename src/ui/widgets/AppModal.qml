import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The inside of a dialog: a cross, a picture, a title, a text, more content, a row of buttons that
// share the width.
Column {
    id: modal

    required property string title
    property string body
    property string heroIcon
    property bool closable: true
    // Something would be lost: all ways out but an answer ask first.
    property bool unsaved: false
    // Comes by itself, perhaps while somebody types.
    property bool unasked: false
    property list<Item> actions
    default property alias content: more.data

    signal finished(var answer)

    width: parent ? parent.width : implicitWidth
    Accessible.role: title === "" ? Accessible.Pane : Accessible.Dialog
    Accessible.name: title
    Accessible.description: body

    Item {
        width: parent.width
        height: modal.closable ? 22 : 4
        AppIconButton {
            id: cross
            anchors.right: parent.right
            padding: Theme.spaceXs
            iconName: "x"
            iconSize: 14
            radius: Theme.radiusS
            text: Texts.commonClose
            visible: modal.closable
            onClicked: Modals.leave(modal.unsaved, () => modal.finished(undefined))
        }
    }
    Icon {
        anchors.horizontalCenter: parent.horizontalCenter
        name: modal.heroIcon
        size: 48
        color: "transparent"
        visible: name !== ""
    }
    Item { width: 1; height: 20; visible: modal.heroIcon !== "" }
    AppText {
        width: parent.width
        text: modal.title
        font.pixelSize: Theme.headingSize
        font.weight: Font.DemiBold
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        width: parent.width
        topPadding: Theme.spaceSign
        text: modal.body
        visible: text !== ""
        soft: true
        lineHeight: Theme.lineHeight
        horizontalAlignment: Text.AlignHCenter
    }
    Column {
        id: more
        width: parent.width
        topPadding: Theme.spaceLl
        visible: children.length > 0
    }
    Item { width: 1; height: 36; visible: modal.actions.length > 0 }
    Row {
        id: buttons

        // All as high as the tallest, all equally wide.
        readonly property real tallest: {
            let height = 43;
            for (let i = 0; i < modal.actions.length; ++i)
                height = Math.max(height, modal.actions[i].implicitHeight);
            return height;
        }
        readonly property real share: (width - spacing * (modal.actions.length - 1)) / Math.max(1, modal.actions.length)

        width: parent.width
        spacing: 14
        data: modal.actions
        visible: modal.actions.length > 0
        onShareChanged: arrange()
        onTallestChanged: arrange()
        Component.onCompleted: arrange()

        function arrange() {
            for (let i = 0; i < modal.actions.length; ++i) {
                modal.actions[i].width = share;
                modal.actions[i].height = tallest;
            }
        }
    }
}
