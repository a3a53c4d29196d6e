import QtQuick
import Vardel.Ui

// Pages to pick from: any number, each counting at once, or one, which closes the flyout.
Flyout {
    id: flyout

    required property PagePicker model
    property alias several: grid.several
    property alias showsMarks: grid.showsMarks

    signal picked(int index) // the only one

    padding: 6
    contentWidth: grid.implicitWidth
    contentHeight: Math.min(grid.implicitHeight, 3.5 * grid.cellHeight, (parent?.Window.height ?? 0) - 2 * (room + padding))

    PictureGrid {
        id: grid
        objectName: "pagesToPick"
        anchors.fill: parent
        model: flyout.model
        several: true
        onChosen: index => {
            if (several)
                return flyout.model.toggle(index)
            flyout.close()
            flyout.picked(index)
        }
    }
}
