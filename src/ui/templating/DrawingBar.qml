import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The pages of the job in their order. A tap shows one; held or clicked with the right button, it tells its
// properties; dragged, it changes its place.
Rectangle {
    id: bar

    required property TemplatingPageModel page
    property int _dragged: -1

    width: 128
    height: parent?.height ?? 0
    color: Theme.bar

    function _edit(pageId) {
        if (!page.canTemplate)
            return
        page.showPage(pageId)
        page.editPage(pageId)
    }
    // y: in the list
    function _drag(y) {
        const to = list.indexAt(list.width / 2, Math.max(1, Math.min(list.contentHeight - 1, y + list.contentY)))
        if (to < 0 || to === _dragged)
            return
        page.pages.move(_dragged, to)
        _dragged = to
        list.positionViewAtIndex(to, ListView.Contain)
    }

    ListView {
        id: list
        objectName: "drawingBar"
        anchors.fill: parent
        topMargin: 4
        bottomMargin: 4
        spacing: 4
        model: bar.visible ? bar.page.pages : null // tiles take their time
        interactive: bar._dragged < 0
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}
        move: Transition { NumberAnimation { property: "y"; duration: 120 } }
        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 120 } }

        delegate: PictureTile {
            id: tile

            required property int index
            required property var model
            property bool _isHeld: false

            objectName: "barPage" + (index + 1)
            x: 4
            width: 120
            narrow: true
            text: model.name
            chosen: model.chosen
            marks: model.marks
            // Later: while the list makes this tile, a call to it would write over its memory.
            onChosenChanged: if (chosen) Qt.callLater(list.positionViewAtIndex, index, ListView.Contain)
            onClicked: bar.page.showPage(model.itemId)
            onPressAndHold: _isHeld = true

            PagePicture {
                anchors.fill: parent
                anchors.margins: 4
                image: tile.model.thumbnail
            }
            RightTap { onTapped: bar._edit(tile.model.itemId) }
            // A finger reorders once it has held the page, a mouse at once.
            PointHandler {
                id: finger

                property real _from: 0
                readonly property bool _isMouse: point.device?.type === PointerDevice.Mouse

                onActiveChanged: {
                    if (active) {
                        _from = point.scenePosition.y
                    } else if (bar._dragged >= 0) {
                        bar._dragged = -1
                        bar.page.reorderPages()
                    } else if (tile._isHeld) {
                        bar._edit(tile.model.itemId)
                    }
                    tile._isHeld = false
                }
                onPointChanged: {
                    if (!active || !bar.page.canTemplate)
                        return
                    if (bar._dragged < 0 && (_isMouse || tile._isHeld) && Math.abs(point.scenePosition.y - _from) > 8)
                        bar._dragged = tile.index
                    if (bar._dragged >= 0)
                        bar._drag(list.mapFromItem(null, point.scenePosition.x, point.scenePosition.y).y)
                }
            }
        }
    }
}
