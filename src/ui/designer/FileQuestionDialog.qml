import QtQuick
import QtQuick.Dialogs
import Vardel.Ui

// Asks for files, or for a folder, in the dialog of the system.
Item {
    id: dialog

    required property FileQuestion model
    readonly property var _shown: model.kind === FileQuestion.Folder ? folder : file

    signal closed

    function open() { _shown.open() }

    Connections {
        target: dialog.model
        function onAnswered() {
            dialog._shown.close()
            dialog.closed()
        }
    }
    FileDialog {
        id: file
        onAccepted: dialog.model.choose(selectedFiles)
        onRejected: dialog.model.choose([])
        Component.onCompleted: {
            const question = dialog.model
            if (question.kind === FileQuestion.Folder)
                return
            fileMode = question.kind === FileQuestion.SaveFile ? FileDialog.SaveFile
                : question.kind === FileQuestion.OpenFiles ? FileDialog.OpenFiles : FileDialog.OpenFile
            nameFilters = question.filters
            currentFolder = question.folder
            if (question.kind === FileQuestion.SaveFile) {
                acceptLabel = Texts.of("Button_Save")
                defaultSuffix = question.suffix
                selectedFile = question.suggestion
            }
        }
    }
    FolderDialog {
        id: folder
        onAccepted: dialog.model.choose([selectedFolder])
        onRejected: dialog.model.choose([])
        Component.onCompleted: currentFolder = dialog.model.folder
    }
}
