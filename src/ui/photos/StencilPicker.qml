import QtQuick
import Vardel.Ui

// Pick a stencil by its picture.
Row {
    id: picker

    property string selected // by name; an unknown one counts as the first

    signal picked(string name) // by the user

    readonly property string _shown: Stencils.getSvgResourceByName(selected) ? selected : Stencils.all[0].name

    spacing: 8

    Repeater {
        model: Stencils.all

        PictureTile {
            id: tile

            required property var modelData

            objectName: modelData.name
            width: 118
            narrow: true
            pictureGround: Theme.dark ? Theme.titleInk2 : "transparent" // as dark as on photos
            text: modelData.text
            chosen: picker._shown === modelData.name
            onClicked: {
                picker.selected = modelData.name
                picker.picked(modelData.name)
            }

            Image {
                anchors.fill: parent
                anchors.margins: 8
                source: "qrc" + Stencils.getSvgResourceByName(tile.modelData.name)
                sourceSize: Qt.size(width, height)
                fillMode: Image.PreserveAspectFit
            }
        }
    }
}
