import QtQuick
import QtQuick.Shapes

// A sample stroke in the colour and size of a pen.
Item {
    id: preview

    property color penColor: "gray"
    property real penSize: 4

    implicitWidth: 160
    implicitHeight: 48

    Loader {
        active: visible // a shape that comes back into the window crashes Qt's software renderer
        anchors.fill: parent
        sourceComponent: Shape {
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
    }
}
