import QtQuick
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Hours and minutes side by side. Its answer is the sum in minutes, within what is allowed.
AppModal {
    id: dialog

    required property int hours
    required property int minutes
    required property int longest

    function done() {
        finished(rule.allowed(hours * 60 + minutes, longest));
    }

    // The word without its number, which the field says itself.
    function unit(three: string): string {
        return three.replace("3", "").trim();
    }

    title: Texts.meeting_duration

    DurationChoice {
        id: rule
    }
    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: Theme.spaceS
        // A number has taken what was typed in it when the key arrives here.
        Keys.onReturnPressed: dialog.done()
        Keys.onEnterPressed: dialog.done()

        NumberStepper {
            focus: true
            value: dialog.hours
            maximum: Math.floor(dialog.longest / 60)
            Accessible.name: dialog.unit(Texts.meeting_durationHoursFmt(3))
            onChangeRequested: value => dialog.hours = value
        }
        AppText {
            height: parent.height
            rightPadding: Theme.spaceS
            text: "h"
        }
        NumberStepper {
            value: dialog.minutes
            maximum: 59
            Accessible.name: dialog.unit(Texts.meeting_durationMinutesFmt(3))
            onChangeRequested: value => dialog.minutes = value
        }
        AppText {
            height: parent.height
            text: "m"
        }
    }

    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            text: Texts.commonDone
            onClicked: dialog.done()
        }
    ]
}
