import QtQuick

// Turns while something of unknown length goes on.
Icon {
    id: ring

    property bool running: true

    name: "ring"
    size: 32
    color: Theme.fill
    visible: running

    RotationAnimator on rotation {
        running: ring.visible
        loops: Animation.Infinite
        from: 0
        to: 360
        duration: 900
    }
}
