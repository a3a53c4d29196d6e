import QtQuick

// A state told in the title bar, such as "Saved"; may be tapped. Only its icon shows where there is little room.
BaseButton {
    id: note

    property color iconColor: Theme.titleInk2
    property int badge: 0 // a number on the icon; 0: none
    property bool isUrgent: false // it is always seen

    readonly property bool isTight: parent?.tight?.includes(note) ?? false
    readonly property real fullWidth: text ? 47 + words.implicitWidth : 48

    implicitWidth: isTight ? 48 : fullWidth
    Accessible.name: text
    implicitHeight: 48

    background: Rectangle {
        color: note.down ? Theme.titleHi : note.hovered ? Theme.between(Theme.title, Theme.titleHi) : "transparent"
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

                Rectangle {
                    x: 10
                    y: -8
                    width: Math.max(height, number.implicitWidth + 8)
                    height: 18
                    visible: note.badge > 0
                    radius: 9
                    color: Theme.titleOk
                    border.width: 1
                    border.color: Theme.title

                    TextLabel {
                        id: number
                        anchors.centerIn: parent
                        text: note.badge
                        size: Theme.labelSize
                        font.weight: Font.Bold
                        color: Theme.title
                    }
                }
            }
            TextLabel {
                id: words
                visible: !note.isTight && text !== ""
                anchors.verticalCenter: parent.verticalCenter
                text: note.text
                size: Theme.fieldSize
                color: Theme.titleInk
            }
        }
    }
}
