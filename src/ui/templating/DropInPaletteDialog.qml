import QtQuick
import Vardel.Ui

// Lets the user choose a drop-in, and keep those stored in order.
DialogCard {
    id: dialog

    required property DropInPalette model

    title: Texts.of("DropInPalette_Title")
    width: Math.min(760, room.width)
    height: Math.min(560, room.height)
    scrolls: false
    confirmText: Texts.of("DropInPalette_Use")
    confirmEnabled: model.chosenName !== ""
    onConfirmed: {
        model.accept()
        close()
    }

    Item {
        width: parent.width
        height: parent.height

        InputField {
            id: search
            objectName: "searchDropIns"
            width: 372
            icon: "search"
            placeholder: Texts.of("DropInPalette_Search")
            clearable: true
            onEnteredChanged: typing.restart()
            Keys.onReturnPressed: event => _return(event)
            Keys.onEnterPressed: event => _return(event)

            function _search() {
                typing.stop()
                dialog.model.search(entered)
            }
            function _return(event) { // what has been searched for already is taken by it
                event.accepted = text.trim() !== dialog.model.searchText
                _search()
            }
            isFirst: true
            Component.onCompleted: text = dialog.model.searchText
        }
        Timer {
            id: typing
            interval: 500
            onTriggered: search._search()
        }
        DropInListView {
            y: 54
            width: 372
            height: parent.height - y
            model: dialog.model
            editable: true
            onStarred: (row, at) => dialog.model.star(row, at)
            onMenuWanted: (itemId, name, button) => {
                menu.itemId = itemId
                menu.name = name
                menu.popup(button, 0, button.height)
            }
        }
        DropInPicture {
            id: preview
            x: 396
            width: parent.width - x
            height: parent.height - 44
            image: dialog.model.picture

            TextLabel {
                anchors.centerIn: parent
                width: parent.width - 48
                visible: dialog.model.chosenName === ""
                text: Texts.of("DropInPalette_Empty")
                size: Theme.noteSize
                color: Theme.ink2
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
            }
        }
        TextLabel {
            objectName: "chosenDropIn"
            x: preview.x
            y: preview.height + 8
            width: preview.width - measure.width - 8
            height: 36
            text: dialog.model.chosenName
            strong: true
        }
        TextLabel {
            id: measure
            anchors.right: parent.right
            y: preview.height + 8
            height: 36
            text: dialog.model.size
            size: Theme.fieldSize
            color: Theme.ink2
        }
    }

    FlyoutMenu {
        id: menu

        property string itemId // its row may be another one by the time the user has answered
        property string name

        MenuEntry {
            objectName: "renameDropIn"
            icon.name: "edit"
            text: Texts.of("DropInPalette_Rename")
            onTriggered: Qt.callLater(rename.open) // once the menu has given back the keyboard
        }
        MenuEntry {
            objectName: "deleteDropIn"
            icon.name: "delete"
            danger: true
            text: Texts.of("DropInPalette_Delete")
            onTriggered: Qt.callLater(question.open)
        }
    }
    DialogCard {
        id: rename
        title: Texts.of("DropInPalette_Rename")
        confirmText: Texts.of("DropInPalette_Save")
        confirmEnabled: newName.entered.trim() !== ""
        onAboutToShow: {
            newName.text = menu.name
            newName.selectAll()
        }
        onConfirmed: {
            dialog.model.rename(menu.itemId, newName.text.trim())
            close()
        }

        InputField {
            id: newName
            objectName: "dropInName"
            width: parent.width
            focus: true
            label: Texts.of("DropInPalette_Name")
        }
    }
    MessagePrompt {
        id: question
        title: Texts.of("DropInPalette_DeleteTitle").arg(menu.name)
        message: Texts.of("DropInPalette_DeleteText")
        confirmText: Texts.of("DropInPalette_Delete")
        confirmKind: PushButton.Danger
        onAnswered: answer => { if (answer === MessagePrompt.Primary) dialog.model.remove(menu.itemId, menu.name) }
    }
}
