import QtQuick
import Vardel.Ui

// Name and purpose of a layout, and the way to remove it.
DialogCard {
    id: dialog

    required property LayoutProperties model

    title: Texts.of("Action_layoutProperties")
    width: Math.min(640, room.width)
    confirmText: Texts.of("Button_Save")
    confirmEnabled: name.entered.trim() !== "" && (name.entered.trim() !== model.name || purpose.checked !== model.isToManufacture)
    onConfirmed: {
        model.save(name.text, purpose.checked)
        close()
    }
    leftButtons: PushButton {
        objectName: "removeLayout"
        kind: PushButton.Quiet
        icon.name: "delete"
        text: Texts.of("DeleteLayout_Title")
        onClicked: {
            dialog.model.remove()
            dialog.close()
        }
    }

    Column {
        width: parent.width
        spacing: 16

        InputField {
            id: name
            objectName: "layoutName"
            width: parent.width
            label: Texts.of("Layout_Name")
            text: dialog.model.name
            isFirst: true
        }
        Toggle {
            id: purpose
            objectName: "layoutIsToManufacture"
            text: Texts.of("Layout_ToManufacture")
            checked: dialog.model.isToManufacture
        }
    }
}
