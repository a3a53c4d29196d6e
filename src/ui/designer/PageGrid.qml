import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Pages with their pictures, three in a row. With `several`, each has a box to tick.
GridView {
    id: grid

    property bool several: false

    signal chosen(int index, string pageId)
    signal held(string pageId) // by a finger, or with the right button

    implicitWidth: 564
    implicitHeight: contentHeight
    cellWidth: 188
    cellHeight: 160
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: SlimScrollBar {}

    delegate: PictureTile {
        id: tile

        required property int index
        required property var model

        objectName: "page" + (index + 1)
        width: 176
        height: 148
        text: model.name
        chosen: grid.several ? model.picked : model.current
        several: grid.several
        marks: model.marks
        onClicked: grid.chosen(index, model.pageId)
        onPressAndHold: grid.held(model.pageId)

        RightTap { onTapped: grid.held(tile.model.pageId) }
        PagePicture {
            anchors.fill: parent
            anchors.margins: 4
            image: tile.model.thumbnail
        }
    }
}
