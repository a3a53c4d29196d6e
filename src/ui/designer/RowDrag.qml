import QtQuick

// Lies in a button that is a row of a list and lets it change its place: a mouse drags it at once, a finger once it has
// held it. A row that is held and not moved, or clicked with the right button, is asked for more.
Item {
    id: drag

    required property ListView list
    required property int index // of the row
    property bool isHeld: false // set when the row tells so
    property bool hasMoved: false // since it was pressed: its click does not count then
    readonly property bool isMoving: pointer.active && hasMoved

    signal moved(int to)
    signal moreWanted

    anchors.fill: parent

    RightTap { onTapped: drag.moreWanted() }
    PointHandler {
        id: pointer

        readonly property bool _isMouse: point.device?.type === PointerDevice.Mouse

        onActiveChanged: {
            if (active) {
                drag.hasMoved = false
            } else if (drag.isHeld && !drag.hasMoved) {
                drag.moreWanted()
            }
            drag.isHeld = false
        }
        onPointChanged: {
            if (!active || !(_isMouse || drag.isHeld))
                return
            if (Math.abs(point.scenePosition.y - point.scenePressPosition.y) > 8)
                drag.hasMoved = true
            if (!drag.hasMoved)
                return
            const y = drag.list.contentItem.mapFromItem(null, point.scenePosition.x, point.scenePosition.y).y
            const to = Math.floor((y - drag.list.originY) / drag.height)
            if (to !== drag.index && to >= 0 && to < drag.list.count)
                drag.moved(to)
        }
    }
}
