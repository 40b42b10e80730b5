import QtQuick
import Palvora.Texts
import Palvora.Theme

// A prompt for one line of text. Blank text is no answer.
AppModal {
    id: prompt

    property string label
    property int maximumLength: 100
    property string initialValue
    property string confirmLabel

    unsaved: field.text !== initialValue

    function submit() {
        const text = field.text.trim();
        if (text !== "")
            finished(text);
    }

    AppTextField {
        id: field
        width: parent.width
        focus: true
        label: prompt.label
        text: prompt.initialValue
        maximumLength: prompt.maximumLength
        onAccepted: prompt.submit()
        Component.onCompleted: input.selectAll()
    }
    AppText {
        width: parent.width
        topPadding: Theme.spaceSign
        // The counter is a picture of two numbers, the same in every language.
        text: field.text.length + "/" + prompt.maximumLength
        soft: true
        font.pixelSize: Theme.captionSize
        horizontalAlignment: Text.AlignRight
    }

    actions: [
        AppModalSecondaryButton {
            onClicked: prompt.finished(undefined)
        },
        AppModalPrimaryButton {
            text: prompt.confirmLabel !== "" ? prompt.confirmLabel : Texts.commonSave
            // Pressing it completes what is being composed.
            enabled: field.input.displayText.trim() !== ""
            onClicked: prompt.submit()
        }
    ]
}
