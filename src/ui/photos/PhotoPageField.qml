import QtQuick
import Vardel.Ui

// To which page photos are assigned. A tap opens the pages of the job, headed by the job in general.
LabelledField {
    id: labelled

    required property PhotoPageChoice model

    signal closed // the list of pages

    label: Texts.of("AssignToDrawing_Page")

    field: PictureField {
        id: field
        parent: labelled
        focus: true
        objectName: "photoPage"
        implicitHeight: 48
        text: labelled.model.name
        image: labelled.model.thumbnail
        hasPicture: labelled.model.hasPage && width >= 200
        open: flyout.visible
        onClicked: flyout.openBelow(field)

        PickPagesFlyout {
            id: flyout
            parent: field
            model: labelled.model
            several: false
            onPicked: index => labelled.model.choose(index)
            onClosed: labelled.closed()
        }
    }
}
