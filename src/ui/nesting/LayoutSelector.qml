import QtQuick
import Vardel.Ui

// The layout shown. A tap opens the layouts of the job.
PictureField {
    id: selector

    required property NestingPageModel page

    objectName: "layoutSelector"
    anchors.fill: parent
    text: page.layoutName
    note: page.layoutNote
    image: page.thumbnail
    open: flyout.visible
    onClicked: flyout.openBelow(selector)

    Flyout {
        id: flyout
        parent: selector
        contentWidth: 560
        padding: 12
        topPadding: 8
        bottomPadding: 6 // the cells have the rest

        Column {
            Repeater {
                model: selector.page.actions("addLayout")
                ActionTile {
                    required property var modelData
                    entry: modelData
                    width: 112
                    height: 66
                    onClicked: flyout.close()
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
                objectName: "layouts"
                x: -2
                height: Math.min(Math.ceil(count / 3) * cellHeight, flyout.parent.Window.height - 260)
                model: flyout.visible ? selector.page.layouts : null // tiles take their time
                onChosen: (index, layoutId) => {
                    flyout.close()
                    selector.page.showLayout(layoutId)
                }
                takesHolds: true
                onHeld: (index, layoutId) => {
                    flyout.close()
                    selector.page.showLayout(layoutId)
                    selector.page.editLayout(layoutId)
                }
            }
        }
    }
}
