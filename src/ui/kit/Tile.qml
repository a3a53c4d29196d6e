import QtQuick

// Icon over a word, for bars and tool cards. `chosen` marks the tool group in use, `running` the one command that
// runs; a checkable tile is raised while it is on.
BaseButton {
    id: tile

    property bool chosen: false
    property bool running: false
    property bool busy: false // what it began goes on
    property int textSize: Theme.labelSize

    readonly property bool _raised: checked && !chosen && !running

    implicitWidth: 80
    implicitHeight: 64
    icon.width: 26
    icon.color: !enabled ? Theme.off : running ? Theme.inkFill : chosen ? Theme.accentInk : Theme.ink

    background: Item {
        Rectangle {
            anchors.fill: parent
            anchors.margins: 3
            radius: Theme.tileRadius
            color: tile.running ? (tile.down ? Theme.fillDown : Theme.fill)
                 : tile.down ? Theme.press
                 : tile.chosen ? Theme.soft
                 : tile._raised ? Theme.panel
                 : tile.hovered && tile.enabled ? Theme.hover : "transparent"
            border.width: tile.ringed ? 3 : tile._raised ? 1 : 0
            border.color: tile.ringed ? Theme.accent : Theme.lift
        }
    }
    contentItem: Item {
        Icon {
            id: picture
            anchors.horizontalCenter: parent.horizontalCenter
            y: Math.round((parent.height - height - caption.height) / 2) - 1
            name: tile.icon.name
            size: tile.icon.width
            color: tile.icon.color
            visible: !tile.busy
        }
        BusyRing {
            anchors.centerIn: picture
            size: picture.size
            color: picture.color
            running: tile.busy
        }
        TextLabel {
            id: caption
            anchors.top: picture.bottom
            anchors.topMargin: 1
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: tile.text
            size: tile.textSize
            strong: tile.chosen || tile.running || tile._raised
            color: tile.icon.color
        }
    }
}
