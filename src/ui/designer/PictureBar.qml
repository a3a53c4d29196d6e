import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Pages or layouts at the side of a designer, in their order. A tap picks one; held or clicked with the right button,
// it is asked for more; where places can change, dragging does it. For the keyboard it is one stop: the arrows go from
// picture to picture.
Rectangle {
    id: bar

    required property PictureList pictures
    property bool movable: false

    signal picked(string itemId)
    signal moreWanted(string itemId)
    signal moved(int from, int to) // while it is dragged
    signal dropped

    width: 128
    height: parent?.height ?? 0
    color: Theme.bar

    ListView {
        id: list
        objectName: "pictureBar"
        anchors.fill: parent
        topMargin: 4
        bottomMargin: 4
        leftMargin: 4 // newer versions of Qt take the x of its rows away
        spacing: 4
        model: bar.visible ? bar.pictures : null // tiles take their time
        onModelChanged: Qt.callLater(follow)
        clip: true
        activeFocusOnTab: true
        keyNavigationEnabled: true
        highlightMoveDuration: 0
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}
        // The tile of the page shown may not be there yet.
        function follow() {
            const shown = bar.visible ? bar.pictures.firstChosen() : -1
            if (shown >= 0 && shown !== _shown) {
                currentIndex = shown
                positionViewAtIndex(shown, ListView.Contain)
            }
            _shown = shown
        }
        property int _shown: -1

        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 120 } }

        Connections {
            target: bar.pictures
            function onDataChanged() { Qt.callLater(list.follow) }
            function onRowsInserted() { Qt.callLater(list.follow) }
            function onModelReset() { Qt.callLater(list.follow) }
        }

        delegate: PictureTile {
            id: tile

            required property int index
            required property var model

            objectName: "barPicture" + (index + 1)
            z: drag.isMoving ? 1 : 0
            width: list.contentHeight > list.height ? 114 : 120 // beside the scroll bar
            narrow: true
            focusPolicy: Qt.NoFocus
            ringed: activeFocus
            text: model.name
            chosen: model.chosen
            marks: model.marks
            onClicked: if (drag.isTap) bar.picked(model.itemId)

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
                movable: bar.movable
                onDropped: bar.dropped()
                onMoved: to => bar.moved(tile.index, to)
                onMoreWanted: bar.moreWanted(tile.model.itemId)
            }
        }
    }
}
