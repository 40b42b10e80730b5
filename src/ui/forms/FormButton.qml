import QtQuick
import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

// The buttons of a form. The main one wears the brand's gradient, unless it is `flat`; the one
// beside it is `kind: AppButton.Neutral`.
AppButton {
    id: control

    property bool flat: false
    readonly property bool branded: kind === AppButton.Primary && !flat

    implicitHeight: Theme.wide ? 48 : 52
    radius: Theme.wide ? Theme.radiusCard : height / 2
    font.pixelSize: Theme.bodySize
    font.weight: kind === AppButton.Neutral ? Font.Medium : Font.DemiBold

    // Buttons in a line share its width.
    Layout.fillWidth: true
    Layout.preferredWidth: 200
    Layout.minimumWidth: Math.min(implicitWidth, parent?.width ?? 0)

    Binding on fill {
        when: control.branded
        value: "transparent"
    }
    // Below the background, which says what the pointer and the keyboard do.
    Rectangle {
        z: -2
        anchors.fill: parent
        radius: control.radius
        color: Theme.primary
        visible: control.branded

        Shadow {
            radius: parent.radius
            spread: 8
            color: Qt.alpha(Theme.primary, 0.25)
            visible: control.enabled
        }
        // Not every renderer smooths the edge of a gradient, so it stays within the smooth one.
        Rectangle {
            anchors.fill: parent
            anchors.margins: 1
            radius: parent.radius - 1
            gradient: Gradient {
                GradientStop { position: 0; color: AppColors.gradientStart }
                GradientStop { position: 1; color: AppColors.gradientEnd }
            }
        }
    }
}
