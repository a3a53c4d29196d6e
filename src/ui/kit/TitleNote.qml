import QtQuick

// A state told in the title bar, such as "Saved"; may be tapped.
BaseButton {
    id: note

    property color iconColor: Theme.titleInk2

    implicitWidth: contentItem.implicitWidth + 20
    implicitHeight: 48

    background: Rectangle {
        color: note.down ? Theme.titleHi : "transparent"
        border.width: note.ringed ? 3 : 0
        border.color: Theme.accent
    }
    contentItem: Item {
        implicitWidth: row.width

        Row {
            id: row
            anchors.centerIn: parent
            spacing: 7

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: note.icon.name
                size: 20
                color: note.iconColor
            }
            TextLabel {
                anchors.verticalCenter: parent.verticalCenter
                text: note.text
                size: Theme.fieldSize
                color: Theme.titleInk
            }
        }
    }
}
