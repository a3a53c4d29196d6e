import QtQuick

// Something chosen by its picture: a page, a photo, a style, a layout. The default children draw into the picture.
BaseButton {
    id: tile

    default property alias picture: frame.data
    property bool chosen: false
    property bool several: false // chosen together with others: shows a check box
    property var marks: [] // icons in the lower right corner, or on the picture when the check box is there
    property color pictureGround: Theme.canvas

    implicitWidth: 176
    implicitHeight: 148

    background: Rectangle {
        radius: Theme.tileRadius
        color: tile.down ? Theme.press : tile.chosen ? Theme.soft : tile.hovered && tile.enabled ? Theme.between(Theme.panel, Theme.press) : Theme.panel
        border.width: tile.chosen ? 2 : 1
        border.color: tile.chosen ? Theme.accent : Theme.line

        FocusRing { shown: tile.ringed; controlRadius: parent.radius }
    }
    contentItem: Item {
        Rectangle {
            id: frame
            x: 4
            y: 4
            width: parent.width - 8
            height: parent.height - 8 - (tile.text ? 34 : 0)
            radius: 6
            color: tile.pictureGround
            clip: true
        }
        TextLabel {
            x: 10
            anchors.bottom: parent.bottom
            width: parent.width - 20 - (tile.several ? 30 : corner.width + (corner.width ? 8 : 0))
            height: 38
            text: tile.text
            size: Theme.noteSize
            strong: true
            color: !tile.enabled ? Theme.off : tile.chosen ? Theme.accentInk : Theme.ink
        }
        Rectangle {
            anchors.fill: corner
            anchors.margins: -3
            visible: tile.several && corner.width > 0
            radius: 4
            color: Theme.panel
        }
        Row {
            id: corner
            x: parent.width - width - 10
            y: tile.several ? 10 : parent.height - height - 10
            spacing: 4

            Repeater {
                model: tile.marks
                Icon {
                    required property string modelData
                    name: modelData
                    size: 18
                    color: modelData === "error" ? Theme.err : Theme.ink2
                }
            }
        }
        Rectangle {
            id: box
            anchors { right: parent.right; bottom: parent.bottom; margins: 6 }
            visible: tile.several
            width: 26
            height: 26
            radius: 6
            color: tile.chosen ? Theme.fill : Theme.panel
            border.width: tile.chosen ? 0 : 2
            border.color: Theme.edge

            Icon {
                anchors.centerIn: parent
                name: tile.chosen ? "check" : ""
                size: 22
                color: Theme.inkFill
            }
        }
    }
}
