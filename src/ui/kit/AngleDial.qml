import QtQuick
import QtQuick.Shapes

// Shows an angle. A tap on the ring takes the nearest mark, a tap in the middle goes back to the mark before.
Item {
    id: dial

    property real degrees: 0 // anticlockwise from the right
    property int size: 340

    signal picked(real degrees)

    // Drawn between 208, the smallest, and 340.
    readonly property real _grown: (size - 208) / 132
    readonly property real _disc: 78 + 44 * _grown
    readonly property real _middle: 46 + 29 * _grown
    readonly property real _knob: 13 + 4 * _grown
    readonly property real _names: 94 + 58 * _grown

    implicitWidth: size
    implicitHeight: size
    Accessible.role: Accessible.Dial
    Accessible.name: degrees + "°"

    function _tap(x, y) {
        if (Math.hypot(x, y) > _middle)
            return (Math.round(Math.atan2(-y, x) * 4 / Math.PI) * 45 + 360) % 360
        const steps = (degrees - 45) / 45
        const half = Math.abs(steps % 1) === 0.5
        const nearest = half ? 2 * Math.round(steps / 2) : Math.round(steps)
        return nearest < 0 ? 315 : nearest * 45
    }

    TapHandler {
        onPressedChanged: {
            if (pressed)
                dial.picked(dial._tap(point.position.x - dial.width / 2, point.position.y - dial.height / 2))
        }
    }

    Item {
        id: centre
        x: dial.width / 2
        y: dial.height / 2

        Rectangle {
            x: -dial._disc
            y: x
            width: 2 * dial._disc
            height: width
            radius: dial._disc
            color: Theme.alt
            border.color: Theme.line
        }
        Loader { // Qt 6.4 now and then crashes on a shape that is shown a second time
            active: dial.visible
            sourceComponent: Shape {
                ShapePath {
                    fillColor: Theme.soft
                    strokeColor: "transparent"
                    PathAngleArc {
                        radiusX: dial._disc - 12 - 11 * dial._grown
                        radiusY: radiusX
                        sweepAngle: -dial.degrees
                    }
                    PathLine { x: 0; y: 0 }
                }
            }
        }
        Rectangle {
            x: -dial._middle
            y: x
            width: 2 * dial._middle
            height: width
            radius: dial._middle
            color: Theme.panel
            border.color: Theme.line
        }
        Repeater {
            model: 8

            Item {
                id: mark

                required property int index
                readonly property real angle: index * Math.PI / 4
                readonly property real away: Math.abs((dial.degrees - index * 45 + 540) % 360 - 180)

                Rectangle {
                    readonly property real outer: dial._disc - 4 - 7 * dial._grown
                    x: outer - width
                    y: -1
                    width: 8 + 4 * dial._grown
                    height: 2
                    antialiasing: true
                    color: dial._grown > 0.5 ? Theme.ink2 : Theme.edge
                    transform: Rotation { origin.x: -mark.children[0].x; origin.y: 1; angle: -mark.index * 45 }
                }
                TextLabel {
                    x: Math.cos(mark.angle) * dial._names - width / 2
                    y: -Math.sin(mark.angle) * dial._names - height / 2
                    // The knob needs the place on a small dial.
                    visible: mark.away > 12 || dial._names - 10 > dial._disc + dial._knob
                    text: mark.index * 45 + "°"
                    size: dial._grown > 0.5 ? Theme.fieldSize : Theme.labelSize
                    color: Theme.ink2
                }
            }
        }
        Item {
            rotation: -dial.degrees

            Rectangle {
                x: dial._middle
                y: -height / 2
                width: dial._disc - x
                height: 4
                antialiasing: true
                color: Theme.accent
            }
            Rectangle {
                x: dial._disc - dial._knob
                y: -dial._knob
                width: 2 * dial._knob
                height: width
                radius: dial._knob
                color: Theme.fill
            }
        }
        TextLabel {
            x: -width / 2
            y: -height / 2
            text: dial.degrees + "°"
            size: Theme.displaySize - 8 * (1 - dial._grown)
            strong: true
        }
    }
}
