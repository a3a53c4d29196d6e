import QtQuick
import Vardel.Ui

// Lets the user tick any number of edge styles.
Flyout {
    id: flyout

    property alias styles: grid.styles // maps of id, name and color
    property alias picked: grid.picked // their ids, in the order of the styles
    property string title: Texts.of("Page_EdgeStyles")

    signal changed // by the user

    padding: 16
    contentWidth: grid.implicitWidth - 16

    Column {
        spacing: 10

        TextLabel {
            text: flyout.title
            strong: true
        }
        EdgeStyleGrid {
            id: grid
            focus: true
            several: true
            onChosen: id => {
                picked = styles.map(style => style.id).filter(each => picked.includes(each) !== (each === id))
                flyout.changed()
            }
        }
    }
}
