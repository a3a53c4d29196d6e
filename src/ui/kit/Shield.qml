import QtQuick

// Lies under the controls of a bar over the drawing: what misses them, taps and the wheel alike, is not for the drawing.
MouseArea {
    anchors.fill: parent
    onWheel: {}
}
