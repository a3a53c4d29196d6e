import QtQuick
import QtQuick.Templates as T

// A floating card that opens beside the thing that was tapped and closes with a tap outside or Escape. That tap does
// nothing else.
T.Popup {
    id: flyout

    property real room: 8 // kept to the window's edge
    property Item opener // beside which it opened

    margins: room
    padding: 12
    focus: true
    dim: true
    T.Overlay.modeless: Shade {}
    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding

    // Below `item`, or above it where only that leaves it in sight, and in line with its left edge; the window's edges
    // push it back.
    function openBelow(item, gap = 8) {
        opener = item
        const top = item.mapToItem(null, 0, 0).y, needed = gap + implicitHeight + room
        const isAbove = top + item.height + needed > item.Window.height && top >= needed
        const at = item.mapToItem(parent, 0, isAbove ? -gap : item.height + gap)
        x = at.x
        y = isAbove ? Qt.binding(() => at.y - height) : at.y // some grow as they open
        open()
    }

    background: Card {}
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.menuFade } }
}
