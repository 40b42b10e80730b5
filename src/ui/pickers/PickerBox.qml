import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A box that shows a choice and opens what it is made with. Its label stands above, an error below.
Column {
    id: control

    required property string text
    property string iconName: "caret-down"
    property string label
    // What screen readers call it, where the label stands elsewhere.
    property string name: label
    property string errorText
    property string helpText
    // What screen readers add, where the note stands elsewhere.
    property string description: errorText !== "" ? errorText : helpText
    property string placeholderText
    property real fieldHeight: Theme.controlHeight
    // What it opened is on show.
    property bool opened: false
    property alias box: box

    readonly property bool dense: fieldHeight < 40

    signal clicked()
    // A letter or digit on the closed box, for choices that are found by typing.
    signal typed(string text)

    width: 280

    FieldLabel {
        width: parent.width
        text: control.label
    }
    Pressable {
        id: box

        width: parent.width
        height: control.fieldHeight
        text: [control.name, control.text].filter(part => part !== "").join(", ")
        horizontalPadding: control.dense ? Theme.spaceM : Theme.spaceL
        ringGap: 0
        menuOpen: control.opened
        opacity: enabled ? 1 : 0.6
        Accessible.role: Accessible.ComboBox
        Accessible.description: control.description
        onClicked: control.clicked()

        Keys.onDownPressed: control.clicked()
        Keys.onPressed: event => {
            if (!(event.text.trim() > " ") || event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
                return;
            event.accepted = true;
            control.typed(event.text);
        }

        contentItem: Item {
            AppText {
                anchors.left: parent.left
                anchors.right: sign.left
                anchors.rightMargin: Theme.spaceS
                height: parent.height
                text: control.text !== "" ? control.text : control.placeholderText
                color: control.text !== "" ? Theme.text : Theme.textHint
                font.pixelSize: control.dense ? Theme.smallSize : Theme.bodySize
                // A long choice, such as a time zone, gets two lines in a narrow window.
                fontSizeMode: Text.Fit
                minimumPixelSize: Theme.captionSize
                maximumLineCount: control.dense ? 1 : 2
                elide: Text.ElideRight
            }
            Icon {
                id: sign
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                name: control.iconName
                size: 16
                color: Theme.textSoft
            }
        }
        background: FieldFrame {
            active: box.visualFocus || control.opened
            wrong: control.errorText !== ""
            hovered: box.hovered
        }
    }
    FieldNote {
        width: parent.width
        error: control.errorText
        help: control.helpText
    }
}
