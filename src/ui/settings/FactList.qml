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
            height: Math.max(40, value.implicitHeight + 8)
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
                id: value
                x: name.width + 12
                width: parent.width - x
                height: parent.height
                text: fact.modelData.value
                size: Theme.noteSize
                wrapMode: Text.Wrap
                elide: Text.ElideNone
                horizontalAlignment: Text.AlignRight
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
