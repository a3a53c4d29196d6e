import QtQuick
import Vardel.Ui

// The edge styles in use, each with the one that takes its place.
DialogCard {
    id: dialog

    required property StyleReplacements model

    title: Texts.of("ReplaceStyles_Title")
    confirmText: Texts.of("ReplaceStyles_Update")
    width: Math.min(760, room.width)
    onConfirmed: {
        model.accept()
        close()
    }

    top: Item {
        width: dialog.availableWidth
        height: 48

        TextLabel {
            width: scope.x - 16
            height: parent.height
            text: dialog.model.setName
        }
        SegmentTabs {
            id: scope
            anchors.right: parent.right
            model: [Texts.of("ReplaceStyles_Page"), Texts.of("ReplaceStyles_Job")]
            currentIndex: dialog.model.isForThisPage ? 0 : 1
            onChosen: index => dialog.model.isForThisPage = index === 0
        }
    }

    Column {
        width: parent.width

        TextLabel {
            height: 54
            visible: dialog.model.includedCount === 0
            text: Texts.of("ReplaceStyles_None")
            color: Theme.ink2
        }
        StyleMapList {
            width: parent.width
            model: dialog.model
            keeps: true
        }
    }
}
