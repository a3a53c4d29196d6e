import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Adds a page to the job or shows another one.
Flyout {
    id: flyout

    required property TemplatingPageModel page

    contentWidth: 560
    padding: 12
    topPadding: 8
    bottomPadding: 0 // the cells have theirs

    Column {
        Row {
            Repeater {
                model: flyout.page.actions("addPage")
                ActionTile {
                    required property var modelData
                    entry: modelData
                    width: 112
                    height: 66
                    onClicked: flyout.close()
                }
            }
        }
        Item {
            width: 560
            height: 19

            Rectangle {
                x: 4
                y: 7
                width: 552
                height: 1
                color: Theme.lift
            }
        }
        GridView {
            id: grid
            objectName: "pages"
            x: 4
            width: 564
            height: Math.min(contentHeight, flyout.parent.Window.height - 260)
            cellWidth: 188
            cellHeight: 160
            interactive: contentHeight > height
            clip: interactive
            model: flyout.page.pages
            T.ScrollBar.vertical: SlimScrollBar {}

            delegate: PictureTile {
                required property int index
                required property var model

                objectName: "page" + (index + 1)
                width: 176
                height: 148
                text: model.name
                chosen: model.current
                mark: model.mark
                markColor: model.hasErrors ? Theme.err : Theme.ink2
                onClicked: {
                    flyout.close()
                    flyout.page.showPage(index)
                }

                PagePicture {
                    anchors.fill: parent
                    anchors.margins: 4
                    image: model.thumbnail
                }
            }
        }
    }
}
