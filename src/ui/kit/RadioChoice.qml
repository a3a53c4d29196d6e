import QtQuick

// One of several; those with the same parent exclude each other.
BaseChoice {
    id: radio

    Accessible.role: Accessible.RadioButton
    autoExclusive: true

    indicator: Rectangle {
        y: (radio.height - height) / 2
        width: 26
        height: 26
        radius: 13
        color: radio.markGround
        border.width: 2
        border.color: radio.checked && radio.enabled && !radio.wrong ? Theme.fill : radio.markBorder

        Rectangle {
            anchors.centerIn: parent
            visible: radio.checked
            width: 14
            height: 14
            radius: 7
            color: radio.enabled ? Theme.fill : Theme.off
        }
        FocusRing { shown: radio.ringed; controlRadius: parent.radius; anchors.margins: -5 }
    }
}
