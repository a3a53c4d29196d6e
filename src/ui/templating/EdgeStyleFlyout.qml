import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The edge styles of the job, one of them chosen.
Flyout {
    id: flyout

    required property TemplatingPageModel page

    padding: 16
    contentWidth: 360

    function openAbove(item) {
        x = 0
        y = -implicitHeight - 8
        open()
    }

    Column {
        spacing: 10

        TextLabel {
            text: flyout.page.edgeStyleSet || Texts.of("Page_EdgeStyles")
            strong: true
        }
        GridView {
            id: grid
            width: 372
            height: Math.min(contentHeight, 7 * 64) - 8
            cellWidth: 184
            cellHeight: 64
            interactive: contentHeight - 8 > height
            clip: interactive
            model: flyout.page.edgeStyles
            T.ScrollBar.vertical: SlimScrollBar {}

            delegate: EdgeStyleTile {
                objectName: "edgeStyle" + modelData.id
                width: 176
                chosen: modelData.id === flyout.page.edgeStyle.id
                onClicked: {
                    flyout.close()
                    flyout.page.chooseEdgeStyle(modelData.id)
                }
            }
        }
    }
}
