import QtQuick

// Lies under the controls of a bar over the drawing: what misses them is not for the drawing, be it a tap, the wheel or
// a mouse that hovers.
MouseArea {
    anchors.fill: parent
    hoverEnabled: true
    onWheel: {}
}
