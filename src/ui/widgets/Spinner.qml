import QtQuick
import QtQuick.Shapes
import Palvora.Theme

// Turns while something is under way.
Item {
    id: spinner

    property real size: 32
    property real stroke: Math.max(2, size / 11)
    property color color: Theme.primary

    implicitWidth: size
    implicitHeight: size

    Shape {
        anchors.fill: parent
        layer.enabled: true
        layer.samples: 4

        ShapePath {
            strokeColor: spinner.color
            strokeWidth: spinner.stroke
            fillColor: "transparent"
            capStyle: ShapePath.RoundCap
            PathAngleArc {
                centerX: spinner.size / 2
                centerY: spinner.size / 2
                radiusX: (spinner.size - spinner.stroke) / 2
                radiusY: radiusX
                startAngle: -90
                sweepAngle: 270
            }
        }

        RotationAnimator on rotation {
            running: spinner.visible
            from: 0
            to: 360
            duration: 900
            loops: Animation.Infinite
        }
    }
}
