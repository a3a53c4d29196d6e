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
            PictureTile {
                id: tile

                required property var modelData

                objectName: "showsStyle" + modelData.id
                width: 276
                height: 56
                pictureGround: "transparent"
                several: true
                chosen: dialog.model.shown.includes(modelData.id)
                Accessible.name: modelData.name
                onClicked: dialog.model.toggle(modelData.id)

                Swatch {
                    x: 8
                    anchors.verticalCenter: parent.verticalCenter
                    size: 28
                    stored: tile.modelData.color
                }
                TextLabel {
                    x: 48
                    width: parent.width - x - 40
                    height: parent.height
                    text: tile.modelData.name
                    size: Theme.noteSize
                    strong: tile.chosen
                    color: tile.chosen ? Theme.accentInk : Theme.ink
                }
            }
        }
    }
}
