import QtQuick
import Vardel.Ui

// What a nesting needs to know: the stone and how pieces lie on it, then the pages that they come from.
AssistantDialog {
    id: dialog

    required property SlabChoice model

    name: Texts.of("NestingAssistant")
    width: Math.min(760, room.width)
    height: Math.min(560, room.height)
    onFinished: {
        model.confirm()
        close()
    }
    leftButtons: SelectAllButton {
        visible: dialog.at === 1
        enabled: dialog.model.pages.count > 0
        clears: dialog.model.pages.pickedCount > 0
        onClicked: dialog.model.togglePages()
    }

    AssistantStep {
        title: Texts.of("NestingAssistant_Stone")
        isReady: dialog.model.isReady

        SlabFields {
            width: parent.width
            model: dialog.model

            component Option: Toggle {
                width: parent.width
                height: 48
            }

            Option {
                objectName: "isTemplate"
                text: Texts.of("Slab_WithoutSlab")
                checked: dialog.model.isTemplate
                onToggled: dialog.model.isTemplate = checked
            }
            Option {
                objectName: "isClustered"
                enabled: !dialog.model.isTemplate
                text: Texts.of("Slab_Clustered")
                checked: dialog.model.isClustered
                onToggled: dialog.model.isClustered = checked
            }
            Option {
                objectName: "hasSplashRow"
                enabled: !dialog.model.isTemplate
                text: Texts.of("Slab_SplashRow")
                checked: dialog.model.hasSplashRow
                onToggled: dialog.model.hasSplashRow = checked
            }
        }
    }
    AssistantStep {
        title: Texts.of("NestingAssistant_Pages")
        isReady: dialog.model.pages.pickedCount > 0

        TextLabel {
            objectName: "noPagesToNest"
            width: parent.width
            visible: dialog.model.pages.count === 0
            text: Texts.of("NestingAssistant_NoPages")
            wrapMode: Text.Wrap
            color: Theme.ink2
        }
        PictureGrid {
            x: -gap
            visible: dialog.model.pages.count > 0
            height: visible ? Math.min(implicitHeight, dialog.space) : 0
            model: dialog.model.pages
            several: true
            onChosen: index => dialog.model.pages.toggle(index)
        }
    }
}
