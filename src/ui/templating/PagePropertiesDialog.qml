import QtQuick
import Vardel.Ui

// Name, notes and purpose of a page, and the way to remove it.
DialogCard {
    id: dialog

    required property PageProperties model

    title: Texts.of("Action_pageProperties")
    width: Math.min(760, room.width)
    confirmText: Texts.of("Button_Save")
    confirmEnabled: name.entered.trim() !== model.name || notes.entered !== model.notes
                    || reference.checked !== model.isReferenceOnly
    takesEscape: !confirmEnabled
    function hasUnsaved() { return confirmEnabled }
    onConfirmed: {
        model.save(name.text, notes.text, reference.checked)
        close()
    }
    leftButtons: PushButton {
        objectName: "removePage"
        kind: PushButton.Quiet
        icon.name: "delete"
        text: Texts.of("Page_Remove")
        onClicked: {
            dialog.model.remove()
            dialog.close()
        }
    }

    Row {
        width: parent.width
        spacing: 24

        Rectangle {
            width: 248
            height: 176
            radius: Theme.tileRadius
            color: Theme.canvas

            PagePicture {
                anchors.fill: parent
                anchors.margins: 8
                image: dialog.model.thumbnail
            }
        }
        Column {
            width: parent.width - 272
            spacing: 16

            InputField {
                id: name
                objectName: "pageName"
                width: parent.width
                label: Texts.of("Page_Name")
                placeholder: dialog.model.namelessName
                text: dialog.model.name
                isFirst: true
            }
            InputArea {
                id: notes
                objectName: "pageNotes"
                width: parent.width
                label: Texts.of("Page_Notes")
                text: dialog.model.notes
            }
            TickBox {
                id: reference
                objectName: "pageIsReference"
                text: Texts.of("Page_ReferenceOnly")
                checked: dialog.model.isReferenceOnly
            }
        }
    }
}
