import QtQuick
import Vardel.Ui

// Selects all entries of a list, or none while some are selected.
PushButton {
    property bool clears: false

    objectName: "selectAll"
    kind: PushButton.Quiet
    icon.name: clears ? "selectNone" : "select_all"
    text: Texts.of(clears ? "Pages_Clear" : "Pages_SelectAll")
}
