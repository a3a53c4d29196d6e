import QtQuick
import QtQuick.Shapes

// A sample stroke in the colour and size of a pen.
Shape {
    id: preview

    property color penColor: "gray"
    property real penSize: 4

    width: 160 // newer versions of Qt set implicit ones
    height: 52
    layer.enabled: true // for smooth edges
    layer.samples: 4

    ShapePath {
        strokeColor: preview.penColor
        strokeWidth: preview.penSize
        fillColor: "transparent"
        capStyle: ShapePath.RoundCap
        joinStyle: ShapePath.RoundJoin
        startX: 20
        startY: preview.height * 0.6
        PathCubic {
            x: preview.width - 20
            y: preview.height * 0.4
            control1X: preview.width * 0.4
            control1Y: -preview.height * 0.2
            control2X: preview.width * 0.6
            control2Y: preview.height * 1.2
        }
    }
}
