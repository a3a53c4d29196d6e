import QtQuick
import Vardel.Ui

// Lets the user pick any number of pages or slabs.
DialogCard {
    id: dialog

    required property PicturePicker model

    title: model.title
    note: Texts.of("Pages_Picked").arg(model.pickedCount).arg(model.count)
    width: Math.min(612, room.width)
    confirmText: model.confirmText || Texts.of("Button_Next") // more is asked before anything is printed or saved
    confirmEnabled: model.pickedCount > 0
    onConfirmed: {
        model.isConfirmed = true
        close()
    }
    leftButtons: SelectAllButton {
        clears: dialog.model.pickedCount > 0
        onClicked: dialog.model.toggleAll()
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
        PictureGrid {
            objectName: "pickPages"
            x: -gap
            height: Math.min(contentHeight, dialog.middleRoom - y)
            model: dialog.model
            several: true
            onChosen: index => dialog.model.toggle(index)
        }
    }
}
