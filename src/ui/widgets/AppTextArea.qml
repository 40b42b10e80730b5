import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// Several lines of text; grows with them up to `maximumHeight`, then scrolls.
FocusScope {
    id: control

    property alias text: input.text
    property alias placeholderText: input.placeholderText
    property alias input: input
    property string label
    property string errorText
    property string helpText
    property int maximumLength: 0
    property real minimumHeight: 96
    property real maximumHeight: 220

    // Before it means anything to the text.
    signal keyPressed(var event)

    implicitWidth: 280
    implicitHeight: column.implicitHeight

    Column {
        id: column
        width: parent.width

        FieldLabel {
            width: parent.width
            text: control.label
        }
        FieldFrame {
            width: parent.width
            height: Math.min(control.maximumHeight, Math.max(control.minimumHeight, input.implicitHeight + 2 * Theme.spaceXxs))
            active: input.activeFocus
            wrong: control.errorText !== ""
            hovered: input.hovered
            opacity: enabled ? 1 : 0.6

            Flickable {
                anchors.fill: parent
                anchors.margins: Theme.spaceXxs
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                interactive: contentHeight > height
                T.ScrollBar.vertical: AppScrollBar {}

                T.TextArea.flickable: TextBox {
                    id: input
                    padding: Theme.spaceM
                    leftPadding: 14
                    rightPadding: 14
                    Keys.onPressed: event => control.keyPressed(event)
                    // Tab leads on from here, as from every other field.
                    Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
                    Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
                    Accessible.name: control.label !== "" ? control.label : placeholderText
                    Accessible.description: control.errorText
                    onTextChanged: {
                        if (control.maximumLength > 0 && length > control.maximumLength)
                            remove(control.maximumLength, length);
                    }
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
