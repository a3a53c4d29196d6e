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

    PictureGrid {
        id: grid
        height: Math.min(contentHeight, 3.5 * cellHeight, flyout.parent.Window.height - 2 * (flyout.room + flyout.padding))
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
