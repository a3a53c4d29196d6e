import QtQuick
import Vardel.Ui

// Fields on a ground of their own, below what they belong to.
Item {
    id: panel

    property alias head: head.data
    property alias fields: flow.fields
    property bool areEnabled: true
    property bool isQuiet: fields.length > 0 // has the ground
    readonly property int _rim: isQuiet ? 16 : 0

    implicitHeight: flow.fields.length ? flow.y + flow.height + _rim : head.height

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
    DetailsFlow {
        id: flow
        x: panel._rim
        y: head.y + head.height + 8
        width: panel.width - 2 * x
        enabled: panel.areEnabled
    }
}
