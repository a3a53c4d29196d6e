import QtQuick
import Vardel.Ui

// Adds a page to the job or shows another one.
Flyout {
    id: flyout

    required property TemplatingPageModel page

    contentWidth: 560
    padding: 12
    topPadding: 8
    bottomPadding: 6 // the cells have the rest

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
        PictureGrid {
            objectName: "pages"
            x: -2
            height: Math.min(Math.ceil(count / 3) * cellHeight, flyout.parent.Window.height - 260)
            model: flyout.visible ? flyout.page.pages : null // tiles take their time
            onChosen: (index, pageId) => {
                flyout.close()
                flyout.page.showPage(pageId)
            }
            takesHolds: true
            onHeld: (index, pageId) => {
                flyout.close()
                flyout.page.showPage(pageId)
                flyout.page.editPage(pageId)
            }
        }
    }
}
