import QtQuick
import Vardel.Ui

// The edge styles of the job, one of them chosen.
Flyout {
    id: flyout

    required property TemplatingPageModel page

    padding: 16
    contentWidth: 360
    y: -implicitHeight - 8

    Column {
        spacing: 10

        TextLabel {
            text: flyout.page.edgeStyleSet || Texts.of("Page_EdgeStyles")
            strong: true
        }
        EdgeStyleGrid {
            focus: true
            styles: flyout.page.edgeStyles
            picked: [flyout.page.edgeStyle.id]
            onChosen: id => {
                flyout.close()
                flyout.page.chooseEdgeStyle(id)
            }
        }
    }
}
