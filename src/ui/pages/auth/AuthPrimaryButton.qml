import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The one thing to do on a page, in the brand's gradient.
AppButton {
    id: control

    radius: Theme.radiusCard
    font.pixelSize: Theme.bodySize

    background: Rectangle {
        radius: Math.min(control.radius, height / 2)
        gradient: Gradient {
            GradientStop { position: 0; color: AppColors.gradientStart }
            GradientStop { position: 1; color: AppColors.gradientEnd }
        }

        Shadow {
            radius: parent.radius
            spread: 8
            color: Qt.alpha(Theme.primary, 0.25)
            visible: control.enabled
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
