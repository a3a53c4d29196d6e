import QtQuick

// A key of a keypad. Quiet ones change what was typed, the Enter one takes it over.
BaseButton {
    id: key

    enum Kind { Digit, Quiet, Enter }
    property int kind: KeyButton.Digit
    // At the press: two fingers overlap while they type, and clicks come in the order in which they are lifted.
    signal typed

    property int fontSize: kind === KeyButton.Digit ? Theme.keySize : Theme.bodySize

    onPressedChanged: if (pressed) typed()
    implicitWidth: 98
    implicitHeight: 62
    icon.width: 24
    icon.color: !enabled ? Theme.off : kind === KeyButton.Enter ? Theme.inkFill : Theme.ink

    background: Rectangle {
        radius: Theme.fieldRadius
        color: key.kind === KeyButton.Enter ? (key.down ? Theme.fillDown : Theme.fill)
             : key.down ? Theme.lift
             : key.kind === KeyButton.Quiet ? Theme.alt : Theme.key
        border.width: key.kind === KeyButton.Enter ? 0 : 1
        border.color: key.enabled ? Theme.lift : Theme.line

        FocusRing { shown: key.ringed }
    }
    contentItem: Item {
        Column {
            anchors.centerIn: parent
            spacing: 4

            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: name !== ""
                name: key.icon.name
                size: key.icon.width
                color: key.icon.color
            }
            TextLabel {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: text !== ""
                text: key.text
                size: key.fontSize
                strong: true
                color: key.icon.color
            }
        }
    }
}
