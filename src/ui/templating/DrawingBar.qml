import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The pages of the job in their order. A tap shows one; held or clicked with the right button, it tells its
// properties; dragged, it changes its place.
Rectangle {
    id: bar

    required property TemplatingPageModel page

    width: 128
    height: parent?.height ?? 0
    color: Theme.bar

    ListView {
        id: list
        objectName: "drawingBar"
        anchors.fill: parent
        topMargin: 4
        bottomMargin: 4
        spacing: 4
        model: bar.visible ? bar.page.pages : null // tiles take their time
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}
        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 120 } }

        delegate: PictureTile {
            id: tile

            required property int index
            required property var model

            objectName: "barPage" + (index + 1)
            z: drag.isMoving ? 1 : 0
            x: 4
            width: list.contentHeight > list.height ? 114 : 120 // beside the scroll bar
            narrow: true
            text: model.name
            chosen: model.chosen
            marks: model.marks
            // Later: while the list makes this tile, a call to it would write over its memory.
            onChosenChanged: if (chosen) Qt.callLater(list.positionViewAtIndex, index, ListView.Contain)
            onClicked: if (!drag.hasMoved) bar.page.showPage(model.itemId)
            onPressAndHold: drag.isHeld = true

            PagePicture {
                anchors.fill: parent
                anchors.margins: 4
                image: tile.model.thumbnail
            }
            RowDrag {
                id: drag
                parent: tile // the name drags, too
                list: tile.ListView.view
                index: tile.index
                enabled: bar.page.canTemplate
                onDropped: bar.page.reorderPages()
                onMoved: to => {
                    bar.page.pages.move(tile.index, to)
                    list.positionViewAtIndex(to, ListView.Contain)
                }
                onMoreWanted: {
                    bar.page.showPage(tile.model.itemId)
                    bar.page.editPage(tile.model.itemId)
                }
            }
        }
    }
}
