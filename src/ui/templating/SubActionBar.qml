import QtQuick
import Vardel.Ui

// The tools of the group in use.
Card {
    id: bar

    required property TemplatingPageModel page
    required property bool low

    readonly property int _padding: low ? 2 : 4

    visible: tiles.count > 0
    implicitWidth: 88
    implicitHeight: column.height + 2 * _padding

    MouseArea { anchors.fill: parent } // a tap beside a tool is none on the drawing

    Column {
        id: column
        x: 4
        y: bar._padding

        Repeater {
            id: tiles
            model: bar.page.toolGroup ? bar.page.actions(bar.page.toolGroup) : []
            ActionTile {
                required property var modelData
                entry: modelData
                height: bar.low ? 56 : 64
                running: entry.checked
            }
        }
    }
}
