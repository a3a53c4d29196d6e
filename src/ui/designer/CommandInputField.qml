import QtQuick
import Vardel.Ui

// One input of the running command, as its kind wants it.
Loader {
    id: field

    required property CommandInput input

    sourceComponent: input.kind === "choice" ? choice : input.kind === "toggle" ? toggle : button

    Component {
        id: choice

        ValueField {
            id: value
            objectName: field.input.name
            width: 196
            caption: field.input.caption
            text: field.input.choices[field.input.index] ?? ""
            icon.name: "expand_more"
            open: menu.visible
            onClicked: menu.visible ? menu.close() : menu.open()

            FlyoutMenu {
                id: menu
                y: value.height + 4

                Repeater {
                    model: field.input.choices
                    MenuEntry {
                        required property int index
                        required property string modelData

                        objectName: field.input.name + index
                        text: modelData
                        checkable: true
                        checked: index === field.input.index
                        onTriggered: field.input.choose(index)
                    }
                }
            }
        }
    }
    Component {
        id: toggle

        Toggle {
            objectName: field.input.name
            height: 56
            leftPadding: 8
            text: field.input.caption
            checked: field.input.index === 1
            onToggled: field.input.choose(checked ? 1 : 0)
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
            onClicked: field.input.choose(0)
        }
    }
}
