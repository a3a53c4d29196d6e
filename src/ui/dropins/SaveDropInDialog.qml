import QtQuick
import Vardel.Ui

// Names a drop-in and puts it into a folder, which may be a new one.
DialogCard {
    id: dialog

    required property SaveDropIn model

    title: Texts.of("SaveDropInPaletteDlg_Title")
    width: Math.min(760, room.width)
    height: Math.min(560, room.height)
    scrolls: false
    cancelText: model.cancelText || Texts.of("Button_Cancel")
    cancelEnabled: !model.isBusy
    confirmText: Texts.of("Button_Save")
    confirmEnabled: model.canSave
    onConfirmed: model.save()
    onCancelled: model.discard()
    onAboutToShow: name.selectAll()

    Item {
        width: parent.width
        height: parent.height

        DropInListView {
            width: 372
            height: newFolder.y - 8
            model: dialog.model
        }
        TextLabel {
            x: 8
            y: parent.height - 48
            width: 356
            height: 48
            visible: dialog.model.folder === "" && !dialog.model.isReading
            text: Texts.of(dialog.model.count ? "SaveDropIn_OpenFolder" : "SaveDropIn_NoFolder")
            color: Theme.ink2
            wrapMode: Text.Wrap
        }
        Item {
            id: newFolder
            y: parent.height - height
            width: 372
            height: newName.implicitHeight
            visible: dialog.model.canAddFolder
            enabled: !dialog.model.isBusy
            Keys.onReturnPressed: dialog.model.addFolder() // and not the dialog's button
            Keys.onEnterPressed: dialog.model.addFolder()

            InputField {
                id: newName
                objectName: "newFolderName"
                width: parent.width - add.width - 8
                placeholder: Texts.of("SaveDropIn_NewFolder")
                value: dialog.model.folderName
                error: dialog.model.folderError
                onEnteredChanged: dialog.model.folderName = entered
            }
            PushButton {
                id: add
                objectName: "addFolder"
                anchors.right: parent.right
                icon.name: "create_new_folder"
                text: Texts.of("SaveDropIn_AddFolder")
                onClicked: {
                    dialog.model.addFolder()
                    newName.input.forceActiveFocus()
                }
            }
        }
        DropInPicture {
            x: 396
            width: parent.width - x
            height: name.y - 12
            image: dialog.model.picture
        }
        TextLabel {
            anchors.right: parent.right
            y: name.y + 1
            text: dialog.model.size
            size: Theme.fieldSize
            color: Theme.ink2
        }
        InputField {
            id: name
            objectName: "dropInName"
            x: 396
            y: parent.height - height
            width: parent.width - x
            height: implicitHeight
            label: Texts.of("DropInPalette_Name")
            value: dialog.model.name
            error: dialog.model.error
            onEnteredChanged: dialog.model.name = entered
            isFirst: true
        }
    }

    Connections {
        target: dialog.model
        function onFolderAdded() { name.input.forceActiveFocus() }
        function onReplaceWanted() { replace.open() }
        function onSaved() { dialog.close() }
    }
    MessagePrompt {
        id: replace
        title: Texts.of("SaveDropInDlg_ReplaceDropFlyoutTitle").arg(dialog.model.name)
        message: Texts.of("SaveDropInDlg_ReplaceDropInFlyoutMessage")
        confirmText: Texts.of("SaveDropIn_Replace")
        confirmKind: PushButton.Danger
        onAnswered: answer => { if (answer === MessagePrompt.Primary) dialog.model.save(true) }
    }
}
