import QtQuick
import Vardel.Ui

// Collecting files to send.
AppWindow {
    width: 800
    height: 600
    visible: true
    title: "Gallery"

    AttachedFiles { id: attached }
    PushButton {
        x: 16
        y: 16
        icon.name: "attach_file"
        text: "Add files, " + attached.names.length + " attached"
        onClicked: dialog.open()
    }
    AttachFilesDialog {
        id: dialog
        files: attached
        visible: true
    }
}
