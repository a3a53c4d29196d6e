import QtQuick
import Vardel.Ui

// Asks what becomes of files that come in, and shows how far they are.
DialogCard {
    id: dialog

    required property ImportAssistant model

    readonly property bool _works: [ImportAssistant.Reading, ImportAssistant.Making].includes(model.step)
    readonly property bool _isLarge: model.styles !== null || model.step === ImportAssistant.JobStyleSet

    title: model.title
    note: model.place
    width: Math.min(760, room.width)
    height: Math.min(_isLarge ? 560 : implicitHeight, room.height)
    confirmText: _works ? "" : Texts.of(model.isLast ? "Button_Finish" : "Button_Next")
    confirmEnabled: model.canGoOn
    onConfirmed: model.next()
    onCancelled: model.cancel()
    onOpened: if (model.hasEnded) close() // while the dialog was made
    moreButtons: PushButton {
        objectName: "back"
        visible: dialog.model.canGoBack
        text: Texts.of("Button_Back")
        onClicked: dialog.model.back()
    }

    Connections {
        target: dialog.model
        function onEnded() { dialog.close() }
    }

    component Note: TextLabel {
        width: parent.width
        visible: text !== ""
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        color: Theme.ink2
    }

    Column {
        width: parent.width
        spacing: 16

        Note {
            objectName: "importErrors"
            text: dialog.model.errors.join("\n")
            color: Theme.err
        }
        Row {
            visible: dialog._works
            topPadding: 24
            spacing: 16

            BusyRing { running: dialog._works }
            Column {
                TextLabel {
                    objectName: "importProgress"
                    text: Texts.of(dialog.model.step === ImportAssistant.Reading ? "Import_Reading" : "Import_Making").arg(dialog.model.file)
                }
                TextLabel {
                    text: dialog.model.filesLeft === 1 ? Texts.of("Import_OneLeft") : Texts.of("Import_Left").arg(dialog.model.filesLeft)
                    visible: dialog.model.filesLeft > 0
                    color: Theme.ink2
                }
            }
        }
        Note {
            objectName: "importQuestion"
            text: {
                switch (dialog.model.step) {
                case ImportAssistant.Unit: return Texts.of("Import_WhichUnit").arg(dialog.model.file)
                case ImportAssistant.Layers: return Texts.of("Import_Layers")
                case ImportAssistant.PageStyles: return Texts.of("Import_PageStyles").arg(dialog.model.file)
                case ImportAssistant.JobStyleSet: return dialog.model.ownSet ? Texts.of("Import_WhichSetAnew").arg(dialog.model.ownSet) : Texts.of("Import_WhichSet")
                case ImportAssistant.JobStyles: return Texts.of("Import_JobStyles").arg(dialog.model.file)
                case ImportAssistant.Summary: return dialog.model.leftOut.length ? Texts.of("Import_LeftOut") + "\n" + dialog.model.leftOut.join("\n") : Texts.of("Import_OthersReady")
                }
                return ""
            }
        }
        StyleMapList {
            width: parent.width
            height: Math.min(implicitHeight, Math.max(300, dialog.space - y))
            visible: dialog.model.styles !== null
            model: dialog.model.styles
            heading: Texts.of(dialog.model.step === ImportAssistant.Layers ? "Import_Layer" : "OtherJob_TheirStyle")
            leftOut: dialog.model.step === ImportAssistant.JobStyles ? "" : Texts.of("Import_NotImported")
        }
        Column {
            visible: dialog.model.step === ImportAssistant.Unit
            spacing: 8

            Column {
                Repeater {
                    model: [[1, "Import_Inches"], [5, "Import_Centimeters"], [4, "Import_Millimeters"]]

                    RadioChoice {
                        required property var modelData
                        objectName: "unit" + modelData[0]
                        text: Texts.of(modelData[1])
                        checked: dialog.model.unit === modelData[0]
                        onClicked: dialog.model.unit = modelData[0]
                    }
                }
            }
            TickBox {
                objectName: "unitOfOthers"
                visible: dialog.model.othersWithoutUnit > 0
                text: dialog.model.othersWithoutUnit === 1 ? Texts.of("Import_UnitOfOther") : Texts.of("Import_UnitOfOthers").arg(dialog.model.othersWithoutUnit)
                checked: dialog.model.isUnitOfOthers
                onToggled: dialog.model.isUnitOfOthers = checked
            }
        }
        Loader {
            width: parent.width
            active: dialog.model.step === ImportAssistant.JobStyleSet
            visible: active
            asynchronous: true
            sourceComponent: Column {
                spacing: 16

                ChoiceField {
                    objectName: "styleSet"
                    width: 364
                    model: dialog.model.styleSets
                    textRole: "name"
                    currentIndex: dialog.model.styleSet
                    onActivated: index => dialog.model.styleSet = index
                }
                Grid {
                    width: parent.width
                    columns: 3

                    Repeater {
                        model: dialog.model.styleSets[dialog.model.styleSet].styles

                        Item {
                            required property var modelData

                            width: parent.width / 3
                            height: 34

                            Swatch {
                                anchors.verticalCenter: parent.verticalCenter
                                stored: parent.modelData.color
                            }
                            TextLabel {
                                x: 26
                                width: parent.width - x - 12
                                height: parent.height
                                text: parent.modelData.name
                            }
                        }
                    }
                }
            }
        }
    }
}
