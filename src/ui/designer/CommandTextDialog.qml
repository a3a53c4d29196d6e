import QtQuick
import Vardel.Ui

// The text of a label, typed or taken from the favourites. Only the button takes back what was typed.
DialogCard {
    id: dialog

    required property CommandInput input

    function leave() { confirmEnabled ? dialog.confirm() : dialog.cancel() }

    title: input.caption
    confirmText: Texts.of("Command_Done")
    confirmEnabled: text.entered !== ""
    onAboutToShow: {
        text.text = input.value
        text.input.forceActiveFocus()
        text.selectAll()
    }
    onConfirmed: {
        input.change(text.text)
        close()
    }

    Column {
        width: parent.width
        spacing: 12

        Row {
            width: parent.width
            spacing: 8

            InputField {
                id: text
                objectName: "labelText"
                width: parent.width - 56
            }
            IconButton {
                objectName: "starText"
                enabled: text.entered !== ""
                icon.name: "star_border"
                text: Texts.of("Keypad_Star")
                onClicked: dialog.input.star(text.text)
                onDoubleClicked: {} // a double tap adds one
            }
        }
        FavoriteList {
            x: -7 // its texts begin where the field does
            width: parent.width + 14
            height: Math.min(implicitHeight, 5 * 54)
            rows: dialog.input.favorites
            onChosen: row => {
                text.text = row.value
                dialog.confirm()
            }
            onRemoved: index => dialog.input.unstar(index)
        }
    }
}
