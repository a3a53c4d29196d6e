import QtQuick

// A value with its caption inside that is one of a few: a tap lists them.
ValueField {
    id: field

    property var names: []
    property int index: -1 // of the current one

    signal picked(int index) // by the user

    icon.name: "expand_more"
    text: names[index] ?? ""
    open: menu.visible
    onClicked: menu.openBelow(names.length)

    FlyoutMenu {
        id: menu

        Repeater {
            model: menu.wasOpened ? field.names : []
            MenuEntry {
                required property int index
                required property string modelData

                objectName: field.objectName + index
                text: modelData
                checkable: true
                checked: index === field.index
                onTriggered: {
                    checked = Qt.binding(() => index === field.index) // the click took the tick away from the current one
                    field.picked(index)
                }
            }
        }
    }
}
