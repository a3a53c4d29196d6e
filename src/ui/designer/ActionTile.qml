import QtQuick

// A tile that does what its PageAction says.
Tile {
    required property var entry

    objectName: entry.name
    enabled: entry.enabled
    text: entry.text
    icon.name: entry.icon
    onClicked: entry.trigger()
}
