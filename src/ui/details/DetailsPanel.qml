import QtQuick
import Vardel.Ui

// Fields on a ground of their own, below what they belong to.
Item {
    id: panel

    property alias head: head.data
    property var fields: []
    property bool areEnabled: true
    property bool isQuiet: fields.length > 0 // has the ground
    readonly property int _rim: isQuiet ? 16 : 0

    implicitHeight: head.height + (below.active ? below.height + 8 + 1.5 * _rim : 0)

    Rectangle {
        anchors.fill: parent
        visible: panel.isQuiet
        radius: Theme.fieldRadius
        color: Theme.alt
    }
    Item {
        id: head
        x: panel._rim
        y: panel._rim / 2
        height: childrenRect.height
    }
    Loader {
        id: below
        x: panel._rim
        y: head.y + head.height + 8
        active: panel.fields.length > 0
        enabled: panel.areEnabled
        sourceComponent: DetailsFlow {
            width: panel.width - 2 * panel._rim
            fields: panel.fields
        }
    }
}
