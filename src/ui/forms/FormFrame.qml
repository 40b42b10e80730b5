import QtQuick
import Palvora.Frames
import Palvora.Model
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A page that is one form, also as the inside of a dialog. However long it is, the button that
// sends it stays in sight, and why it was refused; it cannot be left or changed while it is sent.
PageFrame {
    id: frame

    required property FormModel model
    // Of the button in the page's bar.
    property string actionText: Texts.hosts_save

    signal accepted()

    closable: !model.busy
    usable: !model.busy
    unsaved: model.unsaved

    tools: AppButton {
        visible: !frame.inDialog && frame.hasContent
        compact: true
        busy: frame.model.busy
        text: frame.actionText
        onClicked: frame.accepted()
    }
    footer: Column {
        width: parent.width
        spacing: Theme.spaceM
        bottomPadding: frame.inDialog || frame.model.error !== "" ? spacing : 0

        AppDivider {
            width: parent.width
            visible: frame.inDialog
        }
        ErrorBanner {
            x: frame.margin
            width: parent.width - 2 * x
            text: frame.model.error
        }
        FormActions {
            x: frame.margin
            width: parent.width - 2 * x
            visible: frame.inDialog
            flat: true
            text: Texts.hosts_save
            busy: frame.model.busy
            onAccepted: frame.accepted()
            onCancelled: frame.askToLeave()
        }
    }
}
