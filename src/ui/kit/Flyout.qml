import QtQuick
import QtQuick.Templates as T

// A floating card that opens beside the thing that was tapped and closes with a tap outside or Escape. That tap does
// nothing else.
T.Popup {
    id: flyout

    property real room: 8 // kept to the window's edge

    margins: room
    padding: 12
    focus: true
    dim: true
    T.Overlay.modeless: Shade {}
    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding

    // Below `item` and in line with its left edge; the window's edges push it back.
    function openBelow(item, gap = 8) {
        const at = item.mapToItem(parent, 0, item.height + gap)
        x = at.x
        y = at.y
        open()
    }

    background: Card {}
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.menuFade } }
}
