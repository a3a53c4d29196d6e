import QtQuick
import Vardel.Ui

// One of several, and the fields that belong to it. What was entered for another one stays meanwhile.
Column {
    id: column

    required property DetailsField detail
    readonly property var _options: detail.choices

    spacing: 8

    Flow {
        width: parent.width
        spacing: 32

        TextLabel {
            height: 48
            text: column.detail.label
            size: Theme.fieldSize
            strong: true
        }
        Repeater {
            model: column._options

            RadioChoice {
                required property var modelData

                objectName: column.detail.objectName + "." + modelData.id
                text: modelData.name
                checked: column.detail.value === modelData.id
                onClicked: column.detail.value = modelData.id
            }
        }
    }
    LazyStack {
        id: stack
        width: parent.width
        current: column._options.findIndex(option => option.id === column.detail.value)

        Repeater {
            model: column._options

            LazyPart {
                id: option
                required property var modelData
                sourceComponent: DetailsFlow {
                    width: option.width // from the beginning: to lay them out again takes as long as to make them
                    fields: column.detail.fieldsOf(option.modelData.id)
                }
            }
        }
    }
}
