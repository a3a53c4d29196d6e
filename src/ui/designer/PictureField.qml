import QtQuick
import Vardel.Ui

// Shows what is chosen by its picture, name and second line; a tap opens the flyout that changes it. Bind `open` to
// that flyout.
BaseButton {
    id: field

    property alias image: picture.image
    property bool hasPicture: width > 216 // else its name needs the room
    property string note
    property var marks: [] // icons
    property bool open: false

    implicitWidth: 272
    implicitHeight: 56
    Accessible.role: Accessible.ButtonMenu

    background: FieldFrame {
        open: field.open
        color: !field.enabled ? Theme.alt : field.down ? Theme.press : field.hovered ? Theme.between(Theme.panel, Theme.press) : Theme.panel

        FocusRing { shown: field.ringed }
    }
    contentItem: Item {
        Rectangle {
            x: 6
            anchors.verticalCenter: parent.verticalCenter
            width: 58
            height: field.height - (field.height < 56 ? 12 : 16)
            visible: field.hasPicture
            radius: 5
            color: Theme.canvas

            PagePicture {
                id: picture
                anchors.fill: parent
                anchors.margins: 2
            }
        }
        Column {
            x: field.hasPicture ? 76 : 12
            width: parent.width - x - 40
            anchors.verticalCenter: parent.verticalCenter

            TextLabel {
                width: parent.width
                rightPadding: marks.width + (marks.width ? 4 : 0)
                text: field.text
                strong: field.note !== ""
                color: field.enabled ? Theme.ink : Theme.off
            }
            TextLabel {
                width: parent.width
                visible: text !== ""
                text: field.note
                size: Theme.fieldSize
                color: field.enabled ? Theme.ink2 : Theme.off
            }
        }
        Row {
            id: marks
            anchors { right: parent.right; rightMargin: 40 }
            y: Math.round(parent.height / 2) - 18
            spacing: 4

            Repeater {
                model: field.marks
                Icon {
                    required property string modelData
                    name: modelData
                    size: 18
                    color: Theme.ink2
                }
            }
        }
        Icon {
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            name: field.open ? "expand_less" : "expand_more"
            color: field.enabled ? Theme.ink2 : Theme.off
        }
    }
}
