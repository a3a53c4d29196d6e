import QtQuick

// A panel. Floating ones lie over the canvas and carry a halo, four pixels beyond their edge.
Item {
    id: card

    property bool floating: true
    property int radius: Theme.cardRadius
    property color color: Theme.panel
    property color borderColor: floating ? Theme.lift : Theme.line

    Rectangle {
        visible: card.floating
        anchors.fill: parent
        anchors.margins: -4
        radius: card.radius + 4
        color: Theme.halo
    }
    Rectangle {
        anchors.fill: parent
        radius: card.radius
        color: card.color
        border.color: card.borderColor
    }
}
