import QtQuick
import QtQuick.Layouts
import Palvora.Forms
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The end of a form: the button that sends it and the one that cancels. Side by side in a wide
// window, as far as both have room, the main one last; else one above the other, the main one first.
GridLayout {
    id: actions

    required property string text
    property string cancelText: Texts.commonCancel
    property bool cancellable: true
    property int kind: AppButton.Primary
    property bool flat: false
    property bool busy: false

    signal accepted()
    signal cancelled()

    readonly property bool beside: Theme.wide && main.implicitWidth + cancel.implicitWidth + columnSpacing <= width

    columns: beside ? 2 : 1
    columnSpacing: 12
    rowSpacing: 12
    // The keyboard goes from child to child, so they stand in the order of the picture.
    children: beside ? [cancel, main] : [main, cancel]

    readonly property Item main: FormButton {
        kind: actions.kind
        flat: actions.flat
        text: actions.text
        busy: actions.busy
        onClicked: actions.accepted()
    }
    readonly property Item cancel: FormButton {
        kind: AppButton.Neutral
        visible: actions.cancellable
        enabled: !actions.busy
        text: actions.cancelText
        onClicked: actions.cancelled()
    }
}
