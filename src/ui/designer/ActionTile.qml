import QtQuick
import Vardel.Ui

// A tile that does what its PageAction says.
Tile {
    required property PageAction entry

    objectName: entry.name
    enabled: entry.enabled
    text: entry.text
    icon.name: entry.icon
    onClicked: entry.trigger()
}
