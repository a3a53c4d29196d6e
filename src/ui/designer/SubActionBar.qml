import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The tools of the group in use.
Card {
    id: bar

    required property DesignerPageModel page
    required property bool low

    required property real room // for its height; more tools scroll

    readonly property int _padding: low ? 2 : 4
    readonly property int _tileHeight: {
        const usual = low ? 56 : 64
        const whole = Math.floor((room - 2 * _padding) / tiles.count) // with it all of them are in sight
        return whole < 50 ? usual : Math.min(usual, whole)
    }

    visible: tiles.count > 0
    implicitWidth: 88
    implicitHeight: Theme.tilesInSight(room - 2 * _padding, _tileHeight, tiles.count) + 2 * _padding

    Shield {}

    Flickable {
        x: 4
        y: bar._padding
        width: parent.width - x // the scroll bar lies beside the texts
        height: parent.height - 2 * bar._padding
        contentHeight: column.height
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        T.ScrollBar.vertical: SlimScrollBar { rightPadding: 1 }

        Column {
            id: column

            Repeater {
                id: tiles
                model: bar.page.toolGroup ? bar.page.actions(bar.page.toolGroup) : []
                Loader { // one after the other: all at once would take longer than a frame
                    id: tile

                    required property var modelData

                    height: bar._tileHeight
                    asynchronous: true
                    sourceComponent: ActionTile {
                        entry: tile.modelData
                        running: entry.checked
                    }
                }
            }
        }
    }
}
