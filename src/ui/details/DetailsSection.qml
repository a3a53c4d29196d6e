import QtQuick
import Vardel.Ui

DetailsPanel {
    id: panel

    required property DetailsField detail

    fields: detail.fieldsOf("")
    isQuiet: detail.isPanel

    head: TextLabel {
        height: 32
        text: panel.detail.label
        strong: true
    }
}
