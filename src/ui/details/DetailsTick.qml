import QtQuick
import Vardel.Ui

// Ticked, it shows the fields that belong to it.
Column {
    id: column

    required property DetailsField detail

    spacing: 8

    TickBox {
        objectName: column.detail.objectName + ".tick"
        text: column.detail.label
        checked: column.detail.value
        onToggled: {
            column.detail.value = checked
            if (!checked)
                column.detail.check() // what is hidden is never wrong
        }
    }
    DetailsFlow {
        width: parent.width
        visible: column.detail.value && fields.length > 0
        fields: column.detail.fieldsOf("")
    }
}
