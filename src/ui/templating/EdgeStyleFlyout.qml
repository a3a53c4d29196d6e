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

            delegate: PictureTile {
                id: tile

                required property var modelData

                objectName: "edgeStyle" + modelData.id
                width: 176
                height: 56
                pictureGround: "transparent"
                chosen: modelData.id === flyout.page.edgeStyle.id
                Accessible.name: modelData.name
                onClicked: {
                    flyout.close()
                    flyout.page.chooseEdgeStyle(modelData.id)
                }

                Swatch {
                    x: 8
                    anchors.verticalCenter: parent.verticalCenter
                    size: 28
                    stored: tile.modelData.color
                }
                TextLabel {
                    x: 48
                    width: parent.width - x - 4
                    height: parent.height
                    text: tile.modelData.name
                    size: Theme.noteSize
                    lineHeight: 18
                    lineHeightMode: Text.FixedHeight
                    wrapMode: Text.Wrap
                    maximumLineCount: 2
                    strong: tile.chosen
                    color: tile.chosen ? Theme.accentInk : Theme.ink
                }
            }
        }
    }
}
