import QtQuick
import Vardel.Ui

// Lets the user pick the pages to delete, and asks once more.
PickPicturesDialog {
    id: dialog

    title: Texts.of("Action_deletePages")
    confirmText: Texts.of("Button_Delete")
    confirmKind: PushButton.Danger

    function confirm() { if (confirmEnabled) sure.open() }

    top: TextLabel {
        objectName: "deletesJob"
        width: parent.width
        height: visible ? 24 : 0
        visible: dialog.model.takesJob
        text: Texts.of("Pages_DeletesJob")
        color: Theme.err
    }

    MessagePrompt {
        id: sure
        title: Texts.of("Action_deletePages")
        message: dialog.model.pickedCount === 1
            ? Texts.of(dialog.model.takesJob ? "Pages_DeleteOnlyAsk" : "Pages_DeleteOneAsk")
            : Texts.of(dialog.model.takesJob ? "Pages_DeleteAllAsk" : "Pages_DeleteAsk").arg(dialog.model.pickedCount)
        confirmText: Texts.of("Button_Delete")
        confirmKind: PushButton.Danger
        onAnswered: answer => { if (answer === MessagePrompt.Primary) dialog.confirmed() }
    }
}
