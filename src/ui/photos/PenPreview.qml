import QtQuick
import QtQuick.Shapes

// A sample stroke in the colour and size of a pen, on a ground from which it stands out.
Shape {
    id: preview

    property color penColor: "gray"
    property real penSize: 4

    readonly property real _light: 0.3 * penColor.r + 0.59 * penColor.g + 0.11 * penColor.b

    implicitWidth: 160
    implicitHeight: 48

    Rectangle {
        z: -1
        anchors.fill: parent
        radius: Theme.fieldRadius
        color: Theme.dark && preview._light < 0.35 ? Theme.titleInk : !Theme.dark && preview._light > 0.7 ? Theme.title : "transparent"
    }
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
