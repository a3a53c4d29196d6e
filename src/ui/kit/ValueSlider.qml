import QtQuick
import QtQuick.Templates as T

// A number between two ends, dragged. `pressed` is true for as long as the user holds it, and `moved` tells each step.
T.Slider {
    id: slider

    property real origin: from // where the coloured part of the track begins

    readonly property real _start: track.x + track.width * (origin - from) / (to - from)
    readonly property real _knob: knob.x + knob.width / 2

    implicitWidth: 280
    implicitHeight: 48
    stepSize: 1
    snapMode: T.Slider.SnapAlways
    focusPolicy: Qt.TabFocus

    background: Item {
        Rectangle {
            id: track
            x: 15
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - 30
            height: 8
            radius: 4
            color: Theme.press
        }
        Rectangle {
            x: Math.min(slider._start, slider._knob)
            anchors.verticalCenter: parent.verticalCenter
            width: Math.abs(slider._knob - slider._start)
            height: 8
            radius: slider.origin === slider.from ? 4 : 0
            color: slider.enabled ? Theme.fill : Theme.off
        }
        Rectangle {
            x: slider._start - 1
            anchors.verticalCenter: parent.verticalCenter
            visible: slider.origin !== slider.from
            width: 2
            height: 16
            color: Theme.edge
        }
    }
    handle: Rectangle {
        id: knob
        x: slider.visualPosition * (slider.width - width)
        anchors.verticalCenter: parent.verticalCenter
        width: 30
        height: 30
        radius: 15
        color: !slider.enabled ? Theme.off : slider.pressed ? Theme.fillDown : Theme.fill

        FocusRing { shown: slider.visualFocus; controlRadius: parent.radius }
    }
}
