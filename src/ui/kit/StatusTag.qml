import QtQuick

// A job's status: its colour as a mark, a breath of it as ground, the name always in ink.
Rectangle {
    id: tag

    property string text
    property color status: Theme.off

    implicitWidth: 31 + label.implicitWidth + 11
    implicitHeight: 32
    radius: Theme.fieldRadius
    color: Theme.statusGround(status)

    Rectangle {
        x: 11
        anchors.verticalCenter: parent.verticalCenter
        width: 12
        height: 12
        radius: 3
        color: tag.status
    }
    TextLabel {
        id: label
        x: 31
        width: tag.width - x - 11
        height: parent.height - 1
        text: tag.text
        size: Theme.noteSize
        strong: true
    }
}
