import QtQuick
import Vardel.Ui

// Lets the user choose one page, or a new one.
DialogCard {
    id: dialog

    required property PagePicker model

    title: model.title || Texts.of("Pages_Choose")
    confirmText: Texts.of("Pages_Take")
    width: Math.min(612, room.width)
    onConfirmed: {
        model.isConfirmed = true
        close()
    }

    Column {
        width: parent.width
        spacing: 6

        TextLabel {
            width: parent.width
            visible: text !== ""
            text: dialog.model.message
            wrapMode: Text.Wrap
            elide: Text.ElideNone
            color: Theme.ink2
        }
        ListRow {
            objectName: "newPage"
            width: 552
            height: 56
            icon.name: "note_add"
            text: Texts.of("Pages_New")
            chosen: dialog.model.pickedCount === 0
            onClicked: dialog.model.pickOnly(-1)
        }
        PictureGrid {
            x: -gap
            height: Math.min(contentHeight, dialog.middleRoom - y)
            model: dialog.model
            onChosen: index => dialog.model.pickOnly(index)
        }
    }
}
