import QtQuick
import QtQuick.Templates as T

// The degrees to turn something by, dragged from the middle to either side.
T.Slider {
    id: slider

    readonly property real _middle: track.x + track.width / 2
    readonly property real _knob: knob.x + knob.width / 2

    implicitWidth: 280
    implicitHeight: 48
    from: -90
    to: 90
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
            x: Math.min(slider._middle, slider._knob)
            anchors.verticalCenter: parent.verticalCenter
            width: Math.abs(slider._knob - slider._middle)
            height: 8
            color: slider.enabled ? Theme.fill : Theme.off
        }
        Rectangle {
            x: slider._middle - 1
            anchors.verticalCenter: parent.verticalCenter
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
