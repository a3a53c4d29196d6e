import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Marking up: the photos of the job, the one that is drawn on, and what is known of it. The tools and their settings
// stand in the bars around.
Item {
    id: view

    required property MarkUpModel model
    property alias clear: area.clear
    readonly property alias canvas: area.canvas
    readonly property int _columns: model.settings.markupSinglePhotoView ? 1 : 2

    visible: model.isRunning

    Card {
        id: strip
        width: 8 + view._columns * photos.cellWidth
        height: parent.height

        GridView {
            id: photos
            objectName: "photoStrip"
            anchors.fill: parent
            anchors.margins: 4
            cellWidth: 120
            cellHeight: 116
            model: view.visible ? view.model.photos : null
            clip: true
            activeFocusOnTab: true // one stop: the arrows go from photo to photo
            keyNavigationEnabled: true
            highlightMoveDuration: 0
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: SlimScrollBar {}
            onCountChanged: {
                if (count === 0)
                    return
                currentIndex = Math.max(0, view.model.photos.firstChosen())
                positionViewAtIndex(currentIndex, GridView.Contain)
            }

            delegate: PictureTile {
                id: tile

                required property int index
                required property var model

                objectName: "stripPhoto" + (index + 1)
                width: GridView.view.cellWidth - (GridView.view.contentHeight > GridView.view.height ? 8 : 2) // beside the scroll bar
                height: GridView.view.cellHeight - 4
                narrow: true
                nameLines: 1
                pictureGround: "transparent"
                focusPolicy: Qt.NoFocus
                ringed: activeFocus
                text: model.name
                chosen: model.chosen
                marks: model.marks
                onClicked: view.model.choose(index)

                PagePicture {
                    anchors.fill: parent
                    image: tile.model.thumbnail
                    markUps: tile.model.markUps
                    radius: 4
                }
            }
        }
    }
    MarkUpArea {
        id: area
        anchors { left: strip.right; right: details.visible ? details.left : parent.right; top: parent.top; bottom: parent.bottom }
        anchors.leftMargin: 12
        anchors.rightMargin: details.visible ? 12 : 0
        photo: view.model.photo
    }
    Card {
        id: details
        anchors.right: parent.right
        width: 224
        height: Math.min(parent.height, facts.height + 34)
        visible: view.width > 900 // else the photo needs the room

        Flickable { // notes may be long
            anchors.fill: parent
            anchors.margins: 1
            contentHeight: facts.height + 32
            interactive: contentHeight > height
            clip: interactive
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: SlimScrollBar {}

            Column {
                id: facts
                x: 16
                y: 16
                width: parent.width - 32
                spacing: 10

                component Fact: Row {
                    property alias icon: sign.name
                    property alias text: value.text

                    visible: text
                    spacing: 8
                    Icon { id: sign; size: 20; color: Theme.ink2 }
                    TextLabel { id: value; width: facts.width - 28; size: Theme.noteSize }
                }

                TextLabel {
                    objectName: "markedPhoto"
                    width: parent.width
                    text: view.model.facts.name
                    strong: true
                }
                Fact { icon: "design_services"; text: view.model.facts.page }
                PagePicture {
                    width: parent.width
                    height: 100
                    visible: view.model.facts.hasPagePicture
                    image: view.model.facts.pagePicture
                }
                Fact { icon: "event"; text: view.model.facts.time }
                Fact { icon: "person"; text: view.model.facts.author }
                Fact {
                    icon: "photo_size_select_large"
                    text: area.canvas.photoSize.width > 0 ? area.canvas.photoSize.width + " × " + area.canvas.photoSize.height : ""
                }
                Rectangle {
                    visible: notes.visible
                    width: parent.width
                    height: 1
                    color: Theme.line
                }
                TextLabel {
                    id: notes
                    visible: text
                    width: parent.width
                    text: view.model.facts.notes
                    size: Theme.noteSize
                    wrapMode: Text.Wrap
                }
            }
        }
    }
}
