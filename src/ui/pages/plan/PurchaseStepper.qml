import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How far a purchase has come. Where there is no room only the present step has its name.
Row {
    id: stepper

    required property int step
    readonly property var names: [Texts.purchase_stepPlan, Texts.purchase_stepCompany, Texts.purchase_stepReview, Texts.purchase_stepPayment]
    readonly property bool narrow: width < 640

    spacing: Theme.spaceS
    Accessible.role: Accessible.StaticText
    Accessible.name: `${step + 1}/${names.length} ${names[step]}`

    Repeater {
        model: stepper.names

        Row {
            id: mark

            required property string modelData
            required property int index
            readonly property bool done: index < stepper.step
            readonly property bool here: index === stepper.step

            spacing: Theme.spaceS

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: Theme.spaceXl
                height: 1
                color: Theme.borderStrong
                visible: mark.index > 0
            }
            Rectangle {
                width: 28
                height: 28
                radius: 14
                color: mark.done || mark.here ? Theme.primary : Theme.surface
                border.width: mark.done || mark.here ? 0 : 1
                border.color: Theme.borderStrong

                AppText {
                    anchors.centerIn: parent
                    visible: !mark.done
                    text: mark.index + 1
                    color: mark.here ? Theme.primaryInk : Theme.textSoft
                    font.pixelSize: Theme.smallSize
                    font.weight: Font.DemiBold
                    Accessible.ignored: true
                }
                Icon {
                    anchors.centerIn: parent
                    visible: mark.done
                    name: "check"
                    size: 16
                    color: Theme.primaryInk
                }
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                visible: mark.here || !stepper.narrow
                text: mark.modelData
                soft: !mark.here
                font.weight: mark.here ? Font.DemiBold : Font.Normal
                wrapMode: Text.NoWrap
                Accessible.ignored: true
            }
        }
    }
}
