import QtQuick
import Vardel.Ui

// Something chosen by its picture: a page, a photo, a style, a layout. The default children draw into the picture.
BaseButton {
    id: tile

    default property alias picture: frame.data
    property alias nameLabel: caption
    property bool chosen: false
    property bool several: false // chosen together with others: shows a check box
    property var marks: [] // icons in the lower right corner, or on the picture when the check box is there
    property bool narrow: false // the marks lie on the picture
    property int nameLines: narrow ? 3 : 2 // at most; a second one makes the letters smaller
    property color pictureGround: Theme.canvas

    readonly property int _smallSize: narrow ? Theme.labelSize : Theme.fieldSize
    readonly property real _nameWidth: narrow || nameLines < 2 ? 0 : Looks.nameWidth(text, Theme.noteSize) // measured once
    readonly property bool _isSmall: narrow || (caption.width > 0 && _nameWidth > caption.width)
    readonly property real _room: caption.width * (1 + 0.8 * (nameLines - 1)) // lines end where words do

    implicitWidth: 176
    implicitHeight: narrow ? 96 + caption.implicitHeight : 148

    background: Rectangle {
        radius: Theme.tileRadius
        color: tile.down ? Theme.press : tile.chosen ? Theme.soft : tile.hovered && tile.enabled ? Theme.between(Theme.panel, Theme.press) : Theme.panel
        border.width: tile.chosen ? 2 : 1
        border.color: tile.chosen ? Theme.accent : Theme.line

        FocusRing { shown: tile.ringed; controlRadius: parent.radius }
    }
    contentItem: Item {
        Rectangle {
            id: frame
            x: 4
            y: 4
            width: parent.width - 8
            height: tile.narrow ? 80 : parent.height - 8 - (tile.text ? 34 : 0)
            radius: 6
            color: tile.pictureGround
            clip: true
        }
        TextLabel {
            id: caption
            x: tile.narrow ? 6 : 10
            anchors.bottom: parent.bottom
            width: parent.width - 2 * x - (tile.several ? 30 : tile.narrow || !corner.width ? 0 : corner.width + 8)
            height: tile.narrow ? implicitHeight + 12 : 38
            text: tile._isSmall ? Looks.cutName(tile.text, tile._smallSize, tile._room) : tile.text
            size: tile._isSmall ? tile._smallSize : Theme.noteSize
            wrapMode: tile.nameLines > 1 ? Text.Wrap : Text.NoWrap
            maximumLineCount: tile.nameLines
            lineHeight: tile._isSmall ? tile._smallSize + 3 : 1
            lineHeightMode: tile._isSmall ? Text.FixedHeight : Text.ProportionalHeight
            horizontalAlignment: tile.narrow ? Text.AlignHCenter : Text.AlignLeft
            strong: true
            color: !tile.enabled ? Theme.off : tile.chosen ? Theme.accentInk : Theme.ink
        }
        Rectangle {
            anchors.fill: corner
            anchors.margins: -3
            visible: (tile.several || tile.narrow) && corner.width > 0
            radius: Theme.tagRadius
            color: Theme.panel
            opacity: 0.85
        }
        Row {
            id: corner
            x: parent.width - width - 10
            y: tile.several ? 10 : tile.narrow ? frame.height - height - 2 : parent.height - height - 10
            spacing: 4

            Repeater {
                model: tile.marks
                Icon {
                    required property string modelData
                    name: modelData
                    size: 18
                    color: modelData === "error" ? Theme.err : Theme.ink2
                }
            }
        }
        Loader {
            x: parent.width - width - 6
            y: tile.text ? parent.height - height - 6 : (parent.height - height) / 2
            active: tile.several
            sourceComponent: Rectangle {
                implicitWidth: 26
                implicitHeight: 26
                radius: 6
                color: tile.chosen ? Theme.fill : Theme.panel
                border.width: tile.chosen ? 0 : 2
                border.color: Theme.edge

                Icon {
                    anchors.centerIn: parent
                    name: tile.chosen ? "check" : ""
                    size: 22
                    color: Theme.inkFill
                }
            }
        }
    }
}
