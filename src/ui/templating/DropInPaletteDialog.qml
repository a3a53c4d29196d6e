import QtQuick
import QtQuick.Templates as T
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
    onOpened: search.input.forceActiveFocus()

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
            onEdited: typing.restart()
            Component.onCompleted: text = dialog.model.searchText
        }
        Timer {
            id: typing
            interval: 500
            onTriggered: dialog.model.search(search.text)
        }
        IconButton {
            id: up
            objectName: "dropInsUp"
            y: 54
            visible: dialog.model.folder !== ""
            icon.name: "arrow_upward"
            text: Texts.of("DropInPalette_Up")
            onClicked: dialog.model.goUp()
        }
        TextLabel {
            id: place
            x: up.visible ? 52 : 8
            y: 54
            width: Math.min(implicitWidth, 320 - x)
            height: 48
            text: dialog.model.searchText ? Texts.of("DropInPalette_Found") : dialog.model.folder || Texts.of("DropInPalette_Folders")
            strong: true
        }
        TextLabel {
            x: place.x + place.width + 10
            y: 54
            height: 48
            text: dialog.model.count
            size: Theme.fieldSize
            color: Theme.ink2
        }
        ListView {
            id: list
            objectName: "dropIns"
            y: 106
            width: 372
            height: parent.height - y
            model: dialog.model
            clip: interactive
            interactive: contentHeight > height
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: SlimScrollBar {}

            delegate: ListRow {
                id: row

                required property int index
                required property var model

                objectName: "dropIn" + index
                width: list.width
                text: model.name
                note: model.note
                strong: false
                chosen: model.isChosen
                ticked: false
                onClicked: dialog.model.activate(index)

                leading: [
                    Icon {
                        visible: row.model.isFolder
                        name: row.model.isFavorite ? "star" : "folder"
                        color: Theme.ink2
                    },
                    IconButton {
                        objectName: "star" + row.index
                        visible: !row.model.isFolder
                        icon.name: row.model.isFavorite ? "star" : "star_border"
                        icon.color: row.model.isFavorite ? Theme.accent : Theme.ink2
                        text: Texts.of("DropInPalette_Favorite")
                        onClicked: dialog.model.star(row.index)
                    }
                ]
                trailing: IconButton {
                    objectName: "dropInMenu" + row.index
                    visible: !row.model.isFolder
                    icon.name: "more_vert"
                    text: Texts.of("DropInPalette_More")
                    onClicked: {
                        menu.row = row.index
                        menu.name = row.model.name
                        menu.popup(this, 0, height)
                    }
                }
            }
        }
        Rectangle {
            id: preview
            x: 396
            width: parent.width - x
            height: parent.height - 44
            radius: Theme.tileRadius
            color: Theme.canvas
            border.color: Theme.line

            PagePicture {
                anchors.fill: parent
                anchors.margins: 24
                image: dialog.model.picture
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
            text: dialog.model.chosenSize
            size: Theme.fieldSize
            color: Theme.ink2
        }
    }

    FlyoutMenu {
        id: menu

        property int row: -1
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
        confirmEnabled: newName.text !== ""
        onAboutToShow: {
            newName.text = menu.name
            newName.selectAll()
        }
        onConfirmed: {
            dialog.model.rename(menu.row, newName.text)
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
        onAnswered: answer => { if (answer === MessagePrompt.Primary) dialog.model.remove(menu.row) }
    }
}
