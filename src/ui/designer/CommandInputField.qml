import QtQuick
import Vardel.Ui

// One input of the running command, as its kind wants it.
Loader {
    id: field

    required property CommandInput input
    property bool open: false // its keypad

    signal keypadWanted(Item below)
    signal textWanted

    visible: input.isVisible
    active: input.isVisible // few commands show all that they have
    sourceComponent: ({ choice: choice, fontSize: choice, toggle: toggle, button: button, angle: angle })[input.kind] ?? number

    Component {
        id: choice

        ValueChoice {
            objectName: field.input.name
            width: 196
            caption: field.input.caption
            text: field.input.text
            openKeypad: field.input.kind === "fontSize" ? () => field.keypadWanted(this) : null
            names: field.input.choices
            index: field.input.index
            onPicked: index => {
                if (index === 0 && field.input.kind === "fontSize")
                    field.keypadWanted(this) // any other size
                else
                    field.input.choose(index)
            }
        }
    }
    Component {
        id: toggle

        Toggle {
            objectName: field.input.name
            height: 56
            leftPadding: 8
            rightPadding: 8
            text: field.input.caption
            checked: Boolean(field.input.value)
            onToggled: field.input.change(checked)
        }
    }
    Component {
        id: number

        ValueField {
            objectName: field.input.name
            width: ({ dropIn: 196, text: 196, sequence: 196, length: 156 })[field.input.kind] ?? 136
            caption: field.input.caption
            text: field.input.text
            elide: field.input.kind === "dropIn" ? Text.ElideMiddle : Text.ElideRight // sizes end their names
            icon.name: "expand_more"
            open: field.open
            openKeypad: ["length", "number"].includes(field.input.kind) ? clicked : null
            onClicked: {
                if (field.input.kind === "dropIn")
                    field.input.trigger()
                else if (field.input.kind === "text" || field.input.kind === "sequence")
                    field.textWanted()
                else
                    field.keypadWanted(this)
            }
        }
    }
    Component {
        id: angle

        Row {
            spacing: 8

            ValueField {
                objectName: field.input.name
                width: 116
                caption: field.input.caption
                text: field.input.text
                icon.name: "expand_more"
                open: field.open
                openKeypad: clicked
                onClicked: field.keypadWanted(this)
            }
            PushButton {
                objectName: field.input.name + "Turn"
                width: 56
                height: 56
                Accessible.name: Texts.of("Input_Turn")
                onClicked: field.input.change((field.input.value + 45) % 360)

                Icon {
                    anchors.centerIn: parent
                    name: "straight"
                    rotation: 90 - field.input.value
                }
            }
        }
    }
    Component {
        id: button

        PushButton {
            objectName: field.input.name
            width: Math.max(140, implicitWidth)
            height: 56
            kind: field.input.isNext ? PushButton.Primary : PushButton.Normal
            text: field.input.caption
            icon.name: field.input.icon
            onClicked: field.input.trigger()
        }
    }
}
