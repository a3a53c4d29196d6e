import QtQuick
import Vardel.Ui

// Labels before they are printed: how they look, where they go, and which of them.
DialogCard {
    id: dialog

    required property PrintDialogModel model
    readonly property bool isPdf: printer.currentIndex === printer.count - 1
    readonly property var problem: model.check(pages.text)

    title: Texts.of("Print_Title")
    note: Texts.of(model.count === 1 ? "Print_Label" : "Print_Labels").arg(model.count)
    confirmText: Texts.of(isPdf ? "Button_Save" : "Print_Print")
    confirmEnabled: !model.isPrinting && printer.count > 0 && !problem.error
    cancelEnabled: !model.isPrinting
    width: Math.min(800, room.width)
    onConfirmed: isPdf ? model.saveAs(pages.text) : model.print(printer.currentText, pages.text)

    Connections {
        target: dialog.model
        function onPrinted() { dialog.close() }
    }

    Row {
        width: parent.width
        bottomPadding: 8
        spacing: 24

        Column {
            id: left
            width: Math.round((parent.width - 24) * 0.6)
            spacing: 4

            Rectangle {
                width: parent.width
                height: Math.round(width * 0.7)
                radius: Theme.fieldRadius
                color: Theme.alt

                PagePicture {
                    objectName: "labelPreview"
                    anchors.fill: parent
                    anchors.margins: 16
                    image: dialog.model.preview
                }
            }
            Item {
                width: parent.width
                height: 48
                visible: dialog.model.count > 1

                IconButton {
                    objectName: "previousLabel"
                    icon.name: "chevron_left"
                    text: Texts.of("Print_Previous")
                    enabled: dialog.model.shown > 0
                    onClicked: --dialog.model.shown
                }
                TextLabel {
                    anchors.centerIn: parent
                    text: Texts.of("Print_Position").arg(dialog.model.shown + 1).arg(dialog.model.count)
                    color: Theme.ink2
                }
                IconButton {
                    objectName: "nextLabel"
                    anchors.right: parent.right
                    icon.name: "chevron_right"
                    text: Texts.of("Print_Next")
                    enabled: dialog.model.shown < dialog.model.count - 1
                    onClicked: ++dialog.model.shown
                }
            }
        }
        Column {
            width: parent.width - left.width - 24
            spacing: 16

            ChoiceField {
                id: printer
                objectName: "printer"
                width: parent.width
                label: Texts.of("Print_Printer")
                placeholder: Texts.of("Print_LookingForPrinters")
                model: dialog.model.printers
            }
            InputField {
                id: pages
                objectName: "printPages"
                width: parent.width
                label: Texts.of("Print_Pages")
                placeholder: Texts.of("Print_AllPages")
                error: dialog.problem.error ?? ""
            }
            TextLabel {
                objectName: "printWarning"
                width: parent.width
                visible: text !== ""
                text: dialog.problem.warning ?? ""
                size: Theme.fieldSize
                color: Theme.warn
                wrapMode: Text.Wrap
                elide: Text.ElideNone
            }
            TextLabel {
                objectName: "printError"
                width: parent.width
                visible: text !== ""
                text: dialog.model.error
                size: Theme.fieldSize
                color: Theme.err
                wrapMode: Text.Wrap
                elide: Text.ElideNone
            }
        }
    }
}
