import QtQuick
import Vardel.Ui

// Lengths of edges by their style, or other figures: each a map of name and length, and a colour as stored.
Column {
    id: list

    property alias rows: each.model

    spacing: 6

    Repeater {
        id: each
        Item {
            id: row

            required property var modelData

            width: list.width
            height: 24

            Swatch {
                anchors.verticalCenter: parent.verticalCenter
                visible: row.modelData.color !== undefined
                stored: row.modelData.color ?? "black"
            }
            TextLabel {
                x: row.modelData.color === undefined ? 0 : 26
                width: length.x - x - 8
                height: parent.height
                text: row.modelData.name
                size: Theme.noteSize
            }
            TextLabel {
                id: length
                anchors.right: parent.right
                height: parent.height
                text: row.modelData.length
                size: Theme.noteSize
                strong: true
            }
        }
    }
}
