import QtQuick

// Facts in columns, each with a name and a value that can be read out to somebody.
Grid {
    id: list

    property var facts: [] // maps of name and value

    width: parent?.width ?? 400
    columns: 2
    columnSpacing: 40

    Repeater {
        model: list.facts

        Item {
            id: fact

            required property var modelData

            width: (list.width - list.columnSpacing * (list.columns - 1)) / list.columns
            height: 40
            Accessible.role: Accessible.StaticText
            Accessible.name: modelData.name + ": " + modelData.value

            TextLabel {
                id: name
                height: parent.height
                text: fact.modelData.name
                size: Theme.noteSize
                color: Theme.ink2
            }
            TextLabel {
                anchors.right: parent.right
                width: Math.min(implicitWidth, parent.width - name.width - 12)
                height: parent.height
                text: fact.modelData.value
                size: Theme.noteSize
            }
            Rectangle {
                anchors.bottom: parent.bottom
                width: parent.width
                height: 1
                color: Theme.hair
            }
        }
    }
}
