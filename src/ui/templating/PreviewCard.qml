import QtQuick
import Vardel.Ui

// What the running command is about to place. A tap on its angle turns it.
Card {
    id: card

    required property CommandPreview preview

    objectName: "preview"
    width: 148
    height: 124
    visible: preview.isShown

    Shield {}
    TextLabel {
        x: 16
        y: 8
        text: Texts.of("Command_Preview")
        size: Theme.labelSize
        color: Theme.ink2
    }
    PagePicture {
        x: 12
        y: 28
        width: parent.width - 24
        height: 42
        image: card.preview.picture
    }
    BaseButton {
        id: angle
        objectName: "previewAngle"
        y: parent.height - height
        width: parent.width
        height: 50
        text: card.preview.degrees + "°"
        onClicked: card.preview.turn()

        background: Rectangle {
            radius: Theme.cardRadius
            color: angle.down ? Theme.press : "transparent"

            FocusRing { shown: angle.ringed; controlRadius: parent.radius }
        }
        contentItem: Item {
            Rectangle {
                x: 12
                width: parent.width - 24
                height: 1
                color: Theme.line
            }
            TextLabel {
                x: 16
                height: parent.height
                text: angle.text
                strong: true
            }
            Icon {
                anchors { right: parent.right; rightMargin: 14; verticalCenter: parent.verticalCenter }
                name: "arrow_forward"
                rotation: -card.preview.degrees
            }
        }
    }
}
