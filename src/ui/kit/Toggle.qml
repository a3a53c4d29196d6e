import QtQuick

// A switch that acts at once.
BaseChoice {
    id: toggle

    markWidth: 52
    Accessible.role: Accessible.CheckBox

    indicator: Rectangle {
        x: toggle.leftPadding
        y: (toggle.height - height) / 2
        width: 52
        height: 30
        radius: 15
        color: toggle.checked ? (!toggle.enabled ? Theme.off : toggle.down ? Theme.fillDown : Theme.fill)
                              : !toggle.enabled ? Theme.alt : toggle.down ? Theme.press : "transparent"
        border.width: toggle.checked ? 0 : 2
        border.color: toggle.markBorder

        Rectangle {
            x: toggle.checked ? parent.width - width - 4 : 6
            anchors.verticalCenter: parent.verticalCenter
            width: toggle.checked ? 22 : 18
            height: width
            radius: width / 2
            color: toggle.checked ? (toggle.enabled ? Theme.inkFill : Theme.alt) : toggle.enabled ? Theme.ink2 : Theme.off
        }
        FocusRing { shown: toggle.ringed; controlRadius: parent.radius }
    }
}
