import QtQuick

// A flat button that is only an icon, such as a row's menu. Its `text` is its name for screen reader and tool tip.
BaseButton {
    id: button

    implicitWidth: 48
    implicitHeight: 48
    icon.width: 24
    icon.color: enabled ? Theme.ink2 : Theme.off
    Accessible.name: text

    Loader {
        active: button.hovered && button.text !== ""
        sourceComponent: HintTip {
            id: tip
            property bool isOver: false // who pressed the button knows it, and what it opened lies there now
            parent: button
            text: button.text
            visible: button.hovered && !isOver
            Connections {
                target: button
                function onPressed() { tip.isOver = true }
            }
        }
    }

    background: Rectangle {
        radius: Theme.fieldRadius
        color: button.down ? Theme.press : button.hovered && button.enabled ? Theme.hover : "transparent"

        FocusRing { shown: button.ringed }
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
