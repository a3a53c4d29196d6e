import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Pictures under the names of what they belong to, such as photos under those of their pages.
Flickable {
    id: view

    property alias model: pictures.pictures
    property bool several: false
    property bool fills: false

    signal chosen(int index, string itemId) // its place in the whole list
    signal held(int index, string itemId)

    function _reach(item) { // by keys
        const top = item.mapToItem(column, 0, 0).y
        contentY = Math.max(top + item.height - height, Math.min(contentY, top))
    }

    implicitWidth: 4 * 188 + 6
    implicitHeight: column.height
    contentHeight: column.height
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: SlimScrollBar {}

    PictureGroupsModel { id: pictures }
    Column {
        id: column
        width: view.width
        spacing: 24

        Repeater {
            model: pictures.groups

            Column {
                id: group

                required property PictureGroup modelData

                width: column.width

                Row {
                    x: grid.gap
                    height: 30
                    spacing: 10

                    TextLabel {
                        text: group.modelData.name
                        strong: true
                    }
                    TextLabel {
                        text: grid.count
                        color: Theme.ink2
                    }
                }
                PictureGrid {
                    id: grid
                    width: parent.width
                    model: group.modelData
                    several: view.several
                    fills: view.fills
                    onActiveFocusChanged: if (activeFocus && currentItem) view._reach(currentItem)
                    onCurrentItemChanged: if (activeFocus && currentItem) view._reach(currentItem)
                    onChosen: (index, itemId) => view.chosen(group.modelData.rowInList(index), itemId)
                    onHeld: (index, itemId) => view.held(group.modelData.rowInList(index), itemId)
                }
            }
        }
    }
}
