import QtQuick

// Lies in a button and tells that a finger holds it, also when that trembles by up to 20 pixels, as on the canvas. What
// takes so long is no tap, wherever it ends.
PointHandler {
    id: hold

    property Item button: parent
    property bool isTap: true // what was pressed last

    signal held

    readonly property Timer _timer: Timer {
        interval: Qt.styleHints.mousePressAndHoldInterval
        onTriggered: {
            const from = hold.point.scenePressPosition, at = hold.point.scenePosition
            hold.isTap = false
            if (hold.button.pressed && Math.hypot(at.x - from.x, at.y - from.y) <= 20)
                hold.held()
        }
    }
    onActiveChanged: {
        if (active) {
            isTap = true
            _timer.restart()
        } else {
            _timer.stop()
            Qt.callLater(_forget)
        }
    }

    function _forget() { isTap = true } // the keyboard clicks, too
}
