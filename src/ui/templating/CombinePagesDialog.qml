import QtQuick
import Vardel.Ui

// Lets the user pick the pages whose content goes onto the page shown.
PickPicturesDialog {
    id: dialog

    title: Texts.of("Action_combinePages")
    confirmText: Texts.of("Pages_Combine")

    top: Flow {
        width: parent.width
        spacing: 24

        TickBox {
            objectName: "includesCapturedPoints"
            text: Texts.of("Pages_IncludePoints")
            checked: dialog.model.includesCapturedPoints
            onToggled: dialog.model.includesCapturedPoints = checked
        }
        TickBox {
            objectName: "deletesPages"
            text: Texts.of("Pages_DeleteCombined")
            checked: dialog.model.deletesPages
            onToggled: dialog.model.deletesPages = checked
        }
    }
}
