import QtQuick

// A row of a list: anything in front (an avatar, a swatch), name and second line, anything behind.
BaseButton {
    id: row

    property string note
    property bool chosen: false
    property bool strong: true
    property bool ticked: chosen
    property alias leading: front.data
    property alias trailing: back.data

    ringed: activeFocus // only keys bring it, the arrows, too
    implicitWidth: 240
    implicitHeight: 64
    icon.color: !enabled ? Theme.off : chosen ? Theme.accentInk : Theme.ink

    background: Rectangle {
        radius: Theme.fieldRadius
        color: row.down ? Theme.press : row.chosen ? Theme.soft : row.hovered && row.enabled ? Theme.hover : "transparent"
        border.width: row.ringed ? 3 : 0
        border.color: Theme.accent
    }
    contentItem: Item {
        Row {
            id: front
            x: 8
            anchors.verticalCenter: parent.verticalCenter
            spacing: 10

            Icon {
                visible: name !== ""
                name: row.icon.name
                color: row.icon.color
            }
        }
        Column {
            x: front.width ? front.x + front.width + 10 : 12
            width: back.x - x - 8
            anchors.verticalCenter: parent.verticalCenter

            TextLabel {
                width: parent.width
                text: row.text
                strong: row.strong || row.chosen
                color: row.icon.color
            }
            TextLabel {
                width: parent.width
                visible: text !== ""
                text: row.note
                size: Theme.fieldSize
                color: row.enabled ? Theme.ink2 : Theme.off
            }
        }
        Row {
            id: back
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            spacing: 8

            Icon {
                visible: row.ticked
                name: "check"
                size: 22
                color: row.icon.color
            }
        }
    }
}
