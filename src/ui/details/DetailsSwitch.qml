import QtQuick
import Vardel.Ui

// Fields that belong to it lie below and are grey while it is off.
DetailsPanel {
    id: panel

    required property DetailsField detail

    fields: detail.fieldsOf("")
    areEnabled: detail.value

    head: Toggle {
        objectName: panel.detail.objectName + ".switch"
        text: panel.detail.label + panel.detail.stateText(checked)
        checked: panel.detail.value
        onToggled: {
            panel.detail.value = checked
            if (!checked)
                panel.detail.check() // what is grey is never wrong
        }
    }
}
