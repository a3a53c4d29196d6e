import QtQuick

// The initials of up to five people or states, one over the other when there are more than three.
Row {
    id: stack

    property var names: []
    property var colors: [] // of single ones, in place of their own

    spacing: names.length > 3 ? -16 : 0

    Repeater {
        model: stack.names.slice(0, 5)

        Avatar {
            id: avatar

            required property int index
            required property string modelData

            name: modelData
            border.width: 2
            border.color: Theme.panel
            Binding on color { when: !!stack.colors[avatar.index]; value: stack.colors[avatar.index] }
        }
    }
}
