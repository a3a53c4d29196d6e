import QtQuick
import Vardel.Ui

// Pick a colour for what is drawn on photos.
Grid {
    id: picker

    property color selected // one that is not offered counts as the first

    signal picked(color color) // by the user

    readonly property var colors: [
        "#000000", "#666666", "#D9D9D9", "#F2F2F3", "#FFFFFF",
        "#FE2712", "#A7194B", "#8601AF", "#3D01A4", "#0247FE",
        "#0392CE", "#66B032", "#D0EA2B", "#FEFE33", "#FABC02",
        "#FB9902", "#FD530B", "#3FA2EF", "#FF00FF", "#00FFFF"]
    readonly property int _at: Math.max(0, colors.findIndex(color => Qt.colorEqual(color, selected)))

    columns: 5

    Repeater {
        model: picker.colors

        BaseButton {
            id: button

            required property int index
            required property color modelData
            readonly property bool chosen: index === picker._at

            objectName: "color" + (index + 1)
            width: 48
            height: 48
            Accessible.name: Texts.of("Colors_Color").arg(index + 1)
            onClicked: {
                if (chosen && Qt.colorEqual(picker.selected, modelData))
                    return
                picker.selected = modelData
                picker.picked(modelData)
            }

            background: Rectangle {
                anchors.fill: parent
                anchors.margins: 3
                radius: Theme.fieldRadius
                color: button.down ? Theme.press : button.chosen ? Theme.soft : button.hovered ? Theme.hover : "transparent"
                border.width: button.chosen ? 2 : 0
                border.color: Theme.accent

                FocusRing { shown: button.ringed; controlRadius: parent.radius; anchors.margins: -2 }
            }
            contentItem: Item {
                Rectangle {
                    anchors.centerIn: parent
                    width: 28
                    height: 28
                    radius: 6
                    color: button.modelData
                    border.color: Theme.edge
                }
            }
        }
    }
}
