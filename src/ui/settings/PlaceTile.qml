import QtQuick

// A place on the screen, chosen by a small picture of a page.
BaseButton {
    id: tile

    property rect place // of the thing in the picture, which is 84 x 54
    property rect strip // a lighter ground around it, such as the bar that it lies in
    property bool chosen: false

    implicitWidth: 106
    implicitHeight: 96
    takesReturn: true
    Accessible.role: Accessible.RadioButton
    Accessible.checked: chosen

    background: Rectangle {
        radius: Theme.tileRadius
        color: tile.down ? Theme.press : tile.chosen ? Theme.soft : tile.hovered ? Theme.hover : Theme.panel
        border.width: tile.chosen ? 2 : 1
        border.color: tile.chosen ? Theme.accent : Theme.line

        FocusRing { shown: tile.ringed; controlRadius: parent.radius }
    }
    contentItem: Item {
        Rectangle {
            x: 11
            y: 9
            width: 84
            height: 54
            radius: 4
            color: Theme.canvas
            border.color: Theme.lift
            clip: true

            Rectangle { width: 84; height: 8; radius: 4; color: Theme.lift }
            Rectangle { x: 73; y: 8; width: 10; height: 45; color: Theme.barHi }
            Rectangle {
                x: tile.strip.x
                y: tile.strip.y
                width: tile.strip.width
                height: tile.strip.height
                color: Theme.panel
            }
            Rectangle {
                x: tile.place.x
                y: tile.place.y
                width: tile.place.width
                height: tile.place.height
                radius: 2
                color: tile.chosen ? Theme.accent : Theme.ink2
            }
        }
        TextLabel {
            y: 66
            width: parent.width
            height: 26
            text: tile.text
            size: Theme.labelSize
            strong: tile.chosen
            horizontalAlignment: Text.AlignHCenter
            color: tile.chosen ? Theme.accentInk : Theme.ink
        }
    }
}
