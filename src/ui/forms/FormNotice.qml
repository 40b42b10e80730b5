import QtQuick
import Palvora.Forms
import Palvora.Theme
import Palvora.Widgets

// The end of a road, good or bad: a sign, what happened, and the way on.
Column {
    id: notice

    required property string iconName
    required property color tint
    property string title
    property string text
    property string action

    signal chosen()

    width: parent.width
    Spoken.news: [title, text].filter(part => part !== "").join("\n")

    StatusSign {
        anchors.horizontalCenter: parent.horizontalCenter
        name: notice.iconName
        tint: notice.tint
    }
    AppText {
        width: parent.width
        topPadding: Theme.spaceXl
        text: notice.title
        visible: text !== ""
        font.pixelSize: Theme.headingSize
        font.weight: Font.Bold
        horizontalAlignment: Text.AlignHCenter
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppText {
        width: parent.width
        topPadding: notice.title !== "" ? 8 : 24
        text: notice.text
        visible: text !== ""
        soft: true
        lineHeight: Theme.lineHeight
        horizontalAlignment: Text.AlignHCenter
    }
    Item { width: 1; height: 32; visible: notice.action !== "" }
    FormButton {
        width: parent.width
        visible: notice.action !== ""
        text: notice.action

        function takeKeyboard() {
            if (visible)
                forceActiveFocus();
        }
        onVisibleChanged: takeKeyboard()
        Component.onCompleted: takeKeyboard()
        onClicked: notice.chosen()
    }
}
