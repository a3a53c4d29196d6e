import QtQuick
import Vardel.Ui

// Shows and hides edge styles on the drawings. Each tap counts at once.
DialogCard {
    id: dialog

    required property ShownEdgeStyles model

    title: Texts.of("Action_viewEdgeStyles")
    width: Math.min(612, room.width)
    cancelText: Texts.of("Button_Close")
    leftButtons: PushButton {
        objectName: "allStyles"
        kind: PushButton.Quiet
        icon.name: "select_all"
        text: Texts.of(dialog.model.shown.length === dialog.model.styles.length ? "Styles_HideAll" : "Styles_ShowAll")
        onClicked: dialog.model.toggleAll()
    }

    Flow {
        width: parent.width
        spacing: 12

        Repeater {
            model: dialog.model.styles
            EdgeStyleTile {
                required property var modelData

                objectName: "showsStyle" + modelData.id
                width: 276
                name: modelData.name
                edgeColor: modelData.color
                several: true
                chosen: dialog.model.shown.includes(modelData.id)
                onClicked: dialog.model.toggle(modelData.id)
            }
        }
    }
}
