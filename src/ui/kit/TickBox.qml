import QtQuick

// A check box.
BaseChoice {
    id: box

    Accessible.role: Accessible.CheckBox

    indicator: Rectangle {
        y: (box.height - height) / 2
        width: 26
        height: 26
        radius: 6
        color: !box.checked ? box.markGround : box.enabled ? (box.down ? Theme.fillDown : Theme.fill) : Theme.off
        border.width: box.checked ? 0 : 2
        border.color: box.markBorder

        Icon {
            anchors.centerIn: parent
            visible: box.checked
            name: "check"
            size: 22
            color: box.enabled ? Theme.inkFill : Theme.panel
        }
        FocusRing { shown: box.ringed; controlRadius: parent.radius; anchors.margins: -5 }
    }
}
