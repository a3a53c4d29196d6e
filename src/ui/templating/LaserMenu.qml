import QtQuick

// The lasers in reach while none is connected, else what can be done with the connected one.
ActionMenu {
    id: menu

    enabled: page.laser.isFound

    Repeater {
        model: menu.page.laser.devices
        MenuEntry {
            required property int index
            required property var modelData

            objectName: "laser" + index
            text: modelData.name
            icon.name: modelData.icon
            onTriggered: menu.page.laser.connectTo(index)
        }
    }
}
