import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One line of text with its label above and its error below. `password` hides the text and adds
// the eye that shows it.
FocusScope {
    id: control

    property alias text: input.text
    // The text as one sees it, with a word that an input method still puts together. Lists are
    // searched for this: a press completes the word first, and must not move what it is meant for.
    readonly property alias shown: input.shown
    property alias placeholderText: input.placeholderText
    property alias maximumLength: input.maximumLength
    property alias validator: input.validator
    property alias inputMethodHints: input.inputMethodHints
    property alias readOnly: input.readOnly
    property alias input: input
    property string label
    // What screen readers call it, where the label stands elsewhere.
    property string name: label !== "" ? label : placeholderText
    property string errorText
    property string helpText
    property string iconName
    property string labelIcon
    property bool password: false
    // False for a password that was filled in: only who typed it may see it.
    property bool revealable: true
    property bool clearable: false
    property real fieldHeight: Theme.controlHeight
    property int textSize: Theme.bodySize
    property real radius: Theme.radius
    property color fill: Theme.field
    // A control at the end of the box.
    property Component trailing

    signal accepted()
    signal textEdited()

    implicitWidth: 280
    implicitHeight: column.implicitHeight
    activeFocusOnTab: false
    // Who comes back comes to the text.
    onActiveFocusChanged: if (!activeFocus) input.focus = true

    Column {
        id: column
        width: parent.width

        FieldLabel {
            width: parent.width
            text: control.label
            iconName: control.labelIcon
        }
        // The buttons stand beside the field, not in it: it would take what is typed on them.
        Item {
            width: parent.width
            height: control.fieldHeight

            T.TextField {
                id: input

                property bool hidden: true

                property string shown
                // The text as everything has heard of it: an input method changes `displayText` before.
                readonly property string told: text
                function show() {
                    if (text !== told)
                        return;
                    shown = LastInput.isAccent(preeditText) ? text : displayText;
                }
                onDisplayTextChanged: show()
                Component.onCompleted: {
                    // Functions are called after bindings and handlers: whatever follows `text` comes first.
                    textChanged.connect(show);
                    show();
                }

                anchors.fill: parent
                focus: true
                leftPadding: Texts.rightToLeft ? end.width + 12 : start.width
                rightPadding: Texts.rightToLeft ? start.width : end.width + 12
                font.family: Theme.fontFamily
                font.pixelSize: control.textSize
                color: Theme.text
                placeholderTextColor: Theme.textHint
                selectionColor: Theme.primary
                selectedTextColor: Theme.primaryInk
                selectByMouse: true
                // Said outright: a field does not move its text when its layout turns round later.
                LayoutMirroring.enabled: false
                horizontalAlignment: Texts.rightToLeft ? TextInput.AlignRight : TextInput.AlignLeft
                verticalAlignment: TextInput.AlignVCenter
                opacity: enabled ? 1 : 0.6
                echoMode: control.password && (hidden || !control.revealable) ? TextInput.Password : TextInput.Normal
                inputMethodHints: control.password ? Qt.ImhSensitiveData | Qt.ImhNoPredictiveText : Qt.ImhNone
                readonly property string spokenName: control.name
                Accessible.name: spokenName
                Accessible.description: control.errorText !== "" ? control.errorText : control.helpText
                onAccepted: control.accepted()
                onTextEdited: control.textEdited()

                AppText {
                    x: input.leftPadding
                    width: input.width - input.leftPadding - input.rightPadding
                    height: input.height
                    text: input.placeholderText
                    color: Theme.textHint
                    font.pixelSize: control.textSize
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                    visible: input.length === 0 && input.preeditText === ""
                    Accessible.ignored: true
                }

                background: FieldFrame {
                    active: input.activeFocus
                    wrong: control.errorText !== ""
                    hovered: input.hovered
                    color: control.fill
                    radius: control.radius
                }

                Item {
                    id: start
                    width: control.iconName !== "" ? 42 : 16
                    height: parent.height
                    anchors.left: parent.left
                    Icon {
                        anchors.verticalCenter: parent.verticalCenter
                        x: 14
                        name: control.iconName
                        color: Theme.textSoft
                        visible: name !== ""
                    }
                }
            }
            Row {
                id: end
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceXs
                anchors.verticalCenter: parent.verticalCenter

                // A click on a button leaves the keyboard to the text.
                AppIconButton {
                    visible: control.clearable && input.shown !== ""
                    focusPolicy: Qt.TabFocus
                    iconName: "x"
                    iconSize: 16
                    text: Texts.recent_clear
                    onClicked: {
                        input.clear();
                        input.forceActiveFocus();
                        control.textEdited();
                    }
                }
                AppIconButton {
                    visible: control.password && control.revealable
                    focusPolicy: Qt.TabFocus
                    iconName: input.hidden ? "eye-slash" : "eye"
                    text: input.hidden ? Texts.authShowPassword : Texts.authHidePassword
                    Accessible.description: input.Accessible.name
                    onClicked: {
                        input.hidden = !input.hidden;
                        if (!activeFocus)
                            input.forceActiveFocus(Qt.MouseFocusReason);
                    }
                }
                Loader {
                    sourceComponent: control.trailing
                }
            }
        }
        FieldNote {
            width: parent.width
            error: control.errorText
            help: control.helpText
        }
    }
}
