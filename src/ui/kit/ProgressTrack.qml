import QtQuick

Rectangle {
    id: track

    property real value: 0 // of 1

    implicitWidth: 208
    implicitHeight: 8
    radius: height / 2
    color: Theme.barHi
    Accessible.role: Accessible.ProgressBar

    Rectangle {
        width: Math.max(0, Math.min(1, track.value)) * track.width
        height: parent.height
        radius: parent.radius
        color: Theme.fill
    }
}
