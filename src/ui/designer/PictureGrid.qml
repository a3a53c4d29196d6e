import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Pages, layouts or slabs by their pictures. With `several`, each has a box to tick. For the keyboard it is one stop:
// the arrows go from picture to picture and Space takes one. Tiles are made when they come into sight, one after the
// other, so that many of them hold up nothing.
GridView {
    id: grid

    property bool several: false
    property bool showsMarks: true
    property int columns: 3
    property bool takesHolds: false // of fingers; then they are no taps
    property bool fills: false // photos fill their tiles, mostly, and these the whole width
    readonly property int gap: 6 // round each tile, so that its focus ring has room
    readonly property int _cell: 176 + 2 * gap

    signal chosen(int index, string itemId)
    signal held(int index, string itemId) // by a finger, or with the right button

    function _showChosen() {
        if (visible && !several)
            currentIndex = Math.max(0, model?.firstChosen?.() ?? 0) // brings it into sight
    }
    function _take() {
        if (currentItem)
            chosen(currentIndex, currentItem.model.itemId)
    }

    implicitWidth: columns * _cell + gap // the scroll bar lies beside the tiles
    implicitHeight: contentHeight
    cellWidth: fills ? Math.floor((width - gap) / Math.max(1, Math.round((width - gap) / _cell))) : _cell
    cellHeight: 2 * gap + (fills ? 42 + Math.round((cellWidth - 2 * gap - 8) * 3 / 4) : 148)
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: true
    keyNavigationEnabled: true
    highlightMoveDuration: 0
    reuseItems: true
    T.ScrollBar.vertical: SlimScrollBar { visible: grid.interactive }
    Keys.onSpacePressed: event => { if (!event.isAutoRepeat) _take() }
    Keys.onReturnPressed: event => {
        event.accepted = !several // else it confirms the dialog
        if (!several && !event.isAutoRepeat)
            _take()
    }
    onVisibleChanged: {
        focus = false // else a ring shows that nobody asked for when it opens again
        _showChosen()
    }
    onModelChanged: _showChosen() // some get it only once they are visible

    delegate: Item {
        id: cell

        required property int index
        required property var model

        width: grid.cellWidth
        height: grid.cellHeight
        Component.onDestruction: tile.active = false // else the log tells of a tile that was only half made

        Loader {
            id: tile
            anchors.fill: parent
            anchors.margins: grid.gap
            active: grid.visible
            asynchronous: true
            sourceComponent: PictureTile {
                id: picture

                objectName: "page" + (cell.index + 1)
                focusPolicy: Qt.NoFocus
                ringed: grid.activeFocus && grid.currentIndex === cell.index
                pictureGround: grid.fills ? "transparent" : Theme.canvas
                text: cell.model.name
                chosen: cell.model.chosen
                several: grid.several
                marks: grid.showsMarks ? cell.model.marks : []
                onClicked: {
                    if (grid.takesHolds && !hold.isTap)
                        return
                    grid.currentIndex = cell.index
                    grid.chosen(cell.index, cell.model.itemId)
                }

                Item { // with handlers of its own, the tile would take right clicks for taps
                    parent: picture
                    anchors.fill: parent

                    Hold {
                        id: hold
                        button: picture
                        enabled: grid.takesHolds
                        onHeld: grid.held(cell.index, cell.model.itemId)
                    }
                    RightTap { onClicked: grid.held(cell.index, cell.model.itemId) }
                }
                PagePicture {
                    anchors.fill: parent
                    anchors.margins: grid.fills ? 0 : 4
                    image: cell.model.thumbnail
                    markUps: cell.model.markUps
                    radius: grid.fills ? 6 : 0
                }
            }
        }
    }
}
