import QtQuick
import Vardel.Ui

// Makes pages for the CNC saw: which pages, how, and then the work itself.
AssistantDialog {
    id: dialog

    required property SawPageAssistant model

    name: Texts.of("SawPages_Title")
    width: Math.min(612, room.width)
    height: Math.min(590, room.height)
    cancelEnabled: !model.isStoring
    onCancelled: model.cancel()
    leftButtons: SelectAllButton {
        visible: dialog.at === 0
        enabled: dialog.model.count > 0
        clears: dialog.model.pickedCount > 0
        onClicked: dialog.model.toggleAll()
    }

    Connections {
        target: dialog.model
        function onFinished() { dialog.close() }
    }

    AssistantStep {
        title: Texts.of("SawPages_Pages")
        isReady: dialog.model.pickedCount > 0

        TextLabel {
            width: parent.width
            visible: dialog.model.count === 0
            text: Texts.of("SawPages_None")
            wrapMode: Text.Wrap
            color: Theme.ink2
        }
        PictureGrid {
            x: -gap
            visible: dialog.model.count > 0
            height: visible ? Math.min(implicitHeight, dialog.space) : 0
            model: dialog.model
            several: true
            onChosen: index => dialog.model.toggle(index)
        }
    }

    AssistantStep {
        title: Texts.of("SawPages_Settings")
        nextText: Texts.of("SawPages_Create")

        Column {
            width: parent.width

            component Option: TickBox {
                required property string option
                objectName: option
                text: Texts.of("SawPages_" + option)
                checked: dialog.model.options[option]
                onToggled: dialog.model.options[option] = checked
            }

            Option { option: "hasOnePiecePerPage" }
            Option {
                x: 38
                option: "turnsLongestEdgeUp"
                enabled: dialog.model.options.hasOnePiecePerPage
            }
            Option { option: "keepsTexts" }
            Option { option: "keepsDimensions" }
            Item {
                width: parent.width
                height: 48

                Option { option: "separatesSeams" }
                NumberField {
                    objectName: "seamDistance"
                    anchors.right: parent.right
                    width: 180
                    height: parent.height
                    enabled: dialog.model.options.separatesSeams
                    caption: Texts.of("SawPages_separatesSeams")
                    kind: KeypadModel.Length
                    value: dialog.model.options.seamDistance
                    onEdited: value => dialog.model.options.seamDistance = value
                }
            }
            Option { option: "replacesEarlierPages" }
            Rectangle {
                width: parent.width
                height: 1
                color: Theme.hair
            }
            SettingSwitch {
                group: "DesignerTemplate"
                key: "contiguousBreaks"
                text: Texts.of("SawPages_Breaks")
            }
            SettingSwitch {
                last: true
                group: "DesignerLayout"
                key: "usePolyline"
                text: Texts.of("Settings_Polylines")
            }
        }
    }

    AssistantStep {
        title: Texts.of("SawPages_Creation")
        isReady: false
        mayGoBack: false
        onEntered: dialog.model.create()

        Column {
            width: parent.width
            spacing: 12

            TextLabel { text: Texts.of("SawPages_Making") }
            ProgressTrack {
                width: parent.width
                value: dialog.model.done / dialog.model.pickedCount
            }
            TextLabel {
                text: dialog.model.isStoring ? Texts.of("SawPages_Storing")
                    : Texts.of("SawPages_PageOf").arg(Math.min(dialog.model.done + 1, dialog.model.pickedCount)).arg(dialog.model.pickedCount)
                size: Theme.noteSize
                color: Theme.ink2
            }
        }
    }
}
