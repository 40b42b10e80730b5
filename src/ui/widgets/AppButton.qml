import QtQuick
import Palvora.Theme

// A button with a label. While `busy` it shows a spinner and takes no presses.
Pressable {
    id: control

    enum Kind { Primary, Secondary, Neutral, Text, Danger }

    property int kind: AppButton.Primary
    property bool busy: false
    property bool compact: false
    property string iconName
    // How many lines the label may take where it is too long for the button.
    property int lines: 1

    // Another fill than the kind's, for the coloured buttons of dialogs.
    property color fill: kind === AppButton.Danger ? Theme.danger : Theme.primary
    property color fillInk: kind === AppButton.Danger ? Theme.colorInk : Theme.primaryInk

    readonly property bool filled: kind === AppButton.Primary || kind === AppButton.Danger
    readonly property color ink: filled ? fillInk : kind === AppButton.Neutral ? Theme.text : Theme.primary

    implicitWidth: Math.ceil(contentItem.implicitWidth) + leftPadding + rightPadding
    implicitHeight: Math.ceil(contentItem.implicitHeight) + topPadding + bottomPadding
    horizontalPadding: kind === AppButton.Text ? 12 : compact ? 16 : 24
    verticalPadding: compact || kind === AppButton.Text ? 9 : 13
    font.pixelSize: compact || kind === AppButton.Text ? Theme.bodySize : Theme.labelSize
    font.weight: Font.DemiBold
    opacity: enabled ? 1 : 0.6

    Binding on enabled {
        when: control.busy
        value: false
    }

    contentItem: Item {
        implicitWidth: label.implicitWidth + (sign.visible ? sign.width + row.spacing : 0)
        // The same in every script, however tall its letters.
        implicitHeight: (control.font.pixelSize + 6) * label.lineCount

        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.spaceS
            opacity: control.busy ? 0 : 1

            Icon {
                id: sign
                name: control.iconName
                visible: name !== ""
                size: control.compact ? 18 : 20
                color: control.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            AppText {
                id: label
                text: control.text
                width: Math.min(Math.ceil(implicitWidth), control.availableWidth - (sign.visible ? sign.width + row.spacing : 0))
                font.pixelSize: control.font.pixelSize
                font.weight: control.font.weight
                color: control.ink
                elide: Text.ElideRight
                wrapMode: control.lines > 1 ? Text.WordWrap : Text.NoWrap
                maximumLineCount: control.lines
                horizontalAlignment: Text.AlignHCenter
                anchors.verticalCenter: parent.verticalCenter
            }
        }
        Loader {
            anchors.centerIn: parent
            active: control.busy
            sourceComponent: Spinner {
                size: 18
                color: control.ink
            }
        }
    }

    background: Rectangle {
        radius: control.radius
        color: control.filled ? control.fill
             : control.kind === AppButton.Text ? "transparent" : Theme.surface
        border.width: control.kind === AppButton.Secondary || control.kind === AppButton.Neutral ? 1 : 0
        border.color: control.kind === AppButton.Neutral ? Theme.borderStrong : Theme.primary

        PressTint {
            control: control
            color: control.filled ? Theme.shade : control.ink
        }
    }
}
