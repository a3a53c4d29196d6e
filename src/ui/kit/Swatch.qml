import QtQuick

// An edge style's colour, as it shows on the drawing.
Rectangle {
    property color stored
    property int size: 16

    implicitWidth: size
    implicitHeight: size
    radius: size > 20 ? 6 : 4
    color: Theme.edgeColor(stored)
}
