import QtQuick
import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

// The one thing to do on a page, in the brand's gradient.
AppButton {
    id: control

    radius: Theme.radiusCard
    font.pixelSize: Theme.bodySize
    Layout.minimumWidth: implicitWidth

    background: Rectangle {
        radius: Math.min(control.radius, height / 2)
        color: Theme.primary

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
        Rectangle {
            anchors.fill: parent
            radius: parent.radius
            color: "#000000"
            opacity: control.down ? 0.14 : control.hovered ? 0.07 : 0
            Behavior on opacity { NumberAnimation { duration: Theme.quick } }
        }
        FocusRing {
            control: control
        }
    }
}
