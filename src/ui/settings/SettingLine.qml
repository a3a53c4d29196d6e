import QtQuick

// A line of the settings: what it is about, a note below, the control at the right edge.
Item {
    id: line

    default property alias control: slot.data
    property string text
    property string note
    property color noteColor: Theme.ink2
    property bool last: false

    implicitWidth: parent?.width ?? 400
    implicitHeight: 64

    Column {
        anchors.verticalCenter: parent.verticalCenter
        width: slot.x - 16

        TextLabel {
            width: parent.width
            text: line.text
        }
        TextLabel {
            width: parent.width
            visible: text !== ""
            text: line.note
            size: Theme.fieldSize
            color: line.noteColor
        }
    }
    Row {
        id: slot
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        spacing: 12
    }
    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        visible: !line.last
        color: Theme.hair
    }
}
