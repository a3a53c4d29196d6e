import QtQuick

// A flat button that is only an icon, such as a row's menu. Its `text` is what a screen reader says.
BaseButton {
    id: button

    implicitWidth: 48
    implicitHeight: 48
    icon.width: 24
    icon.color: enabled ? Theme.ink2 : Theme.off
    Accessible.name: text

    background: Rectangle {
        radius: Theme.fieldRadius
        color: button.down ? Theme.press : button.hovered && button.enabled ? Theme.hover : "transparent"

        FocusRing { control: button }
    }
    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: button.icon.name
            size: button.icon.width
            color: button.icon.color
        }
    }
}
