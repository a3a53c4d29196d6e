import QtQuick

// Lies in a button that is a row of a list and lets it change its place: a mouse drags it at once, a finger once it has
// held it. A row that is held and not moved, or clicked with the right button, is asked for more.
Item {
    id: drag

    required property ListView list
    required property int index // of the row
    property bool movable: true // else it is only asked for more
    property bool isHeld: false
    property bool hasMoved: false // since it was pressed
    readonly property bool isTap: hold.isTap && !hasMoved // else the row's click does not count
    property bool isMoving: false

    signal moved(int to)
    signal dropped
    signal moreWanted

    anchors.fill: parent

    // Past a third of the next row it takes that one's place, however tall the two are.
    function _follow(y) {
        for (let before = -1; before !== index;) {
            before = index
            const row = list.itemAtIndex(index), above = list.itemAtIndex(index - 1), below = list.itemAtIndex(index + 1)
            if (below && y >= row.y + row.height + list.spacing + below.height / 3)
                moved(index + 1)
            else if (above && y <= row.y - list.spacing - above.height / 3)
                moved(index - 1)
            list.forceLayout()
        }
    }

    function _drag() {
        const at = pointer.point.scenePosition
        _follow(list.contentItem.mapFromItem(null, at.x, at.y).y)
    }
    Timer { // near an end of the list what lies beyond comes into sight
        interval: 16
        repeat: true
        running: drag.isMoving
        onTriggered: {
            const at = pointer.point.scenePosition
            const y = drag.list.mapFromItem(null, at.x, at.y).y, rim = 40
            const past = Math.min(0, y - rim) + Math.max(0, y - drag.list.height + rim)
            const first = drag.list.originY - drag.list.topMargin
            const last = Math.max(first, drag.list.originY + drag.list.contentHeight + drag.list.bottomMargin - drag.list.height)
            const to = Math.max(first, Math.min(drag.list.contentY + Math.max(-rim, Math.min(past, rim)) / 4, last))
            if (past === 0 || to === drag.list.contentY)
                return
            drag.list.contentY = to
            drag._drag()
        }
    }
    Binding { // else the list scrolls, too
        target: drag.list
        property: "interactive"
        value: false
        when: pointer.active && drag.movable && (pointer._isMouse() || drag.isHeld)
    }
    Hold {
        id: hold
        button: drag.parent
        onHeld: drag.isHeld = true
    }
    RightTap { onClicked: drag.moreWanted() }
    PointHandler {
        id: pointer

        // No property: that would still tell of the press before when this one becomes active.
        function _isMouse() { return [PointerDevice.Mouse, PointerDevice.TouchPad].includes(point.device?.type) }

        onActiveChanged: {
            if (active)
                drag.hasMoved = false
            else if (drag.isMoving)
                drag.dropped()
            else if (drag.isHeld)
                drag.moreWanted()
            drag.isMoving = drag.isHeld = false
        }
        onPointChanged: {
            if (!active || !drag.movable || !(_isMouse() || drag.isHeld))
                return
            if (Math.abs(point.scenePosition.y - point.scenePressPosition.y) > 8)
                drag.isMoving = drag.hasMoved = true
            if (drag.isMoving)
                drag._drag()
        }
    }
}
