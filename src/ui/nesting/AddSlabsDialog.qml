import QtQuick
import Vardel.Ui

// How many slabs to add, and of what stone.
DialogCard {
    id: dialog

    required property SlabChoice model

    title: Texts.of("AddSlabs_Title")
    width: Math.min(760, room.width)
    confirmText: Texts.of("AddSlabs_Add")
    confirmEnabled: model.isReady
    onConfirmed: {
        model.confirm()
        close()
    }

    SlabFields {
        width: parent.width
        model: dialog.model

        Toggle {
            objectName: "hasSplashRow"
            width: parent.width
            height: 48
            text: Texts.of("Slab_SplashRow")
            checked: dialog.model.hasSplashRow
            onToggled: dialog.model.hasSplashRow = checked
        }
        Row {
            height: 56
            spacing: 8

            TextLabel {
                height: parent.height
                rightPadding: 8
                text: Texts.of("AddSlabs_Count")
            }
            IconButton {
                objectName: "fewerSlabs"
                anchors.verticalCenter: parent.verticalCenter
                enabled: dialog.model.count > 1
                icon.name: "remove"
                text: Texts.of("AddSlabs_Fewer")
                onClicked: --dialog.model.count
            }
            TextLabel {
                objectName: "slabCount"
                width: 32
                height: parent.height
                horizontalAlignment: Text.AlignHCenter
                text: dialog.model.count
                size: Theme.nameSize
                strong: true
            }
            IconButton {
                objectName: "moreSlabs"
                anchors.verticalCenter: parent.verticalCenter
                icon.name: "add"
                text: Texts.of("AddSlabs_More")
                onClicked: ++dialog.model.count
            }
        }
    }
}
