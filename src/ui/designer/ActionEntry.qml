import QtQuick
import Vardel.Ui

// A menu entry that does what its PageAction says. The first of a group has a line above it.
MenuEntry {
    id: item

    required property PageAction entry
    readonly property int _line: entry.startsGroup ? 1 : 0

    objectName: entry.name
    visible: entry.visible
    enabled: entry.visible && entry.enabled
    checkable: entry.checkable
    checked: entry.checked
    text: entry.text
    icon.name: entry.icon
    implicitHeight: visible ? 50 + _line : 0
    topInset: _line
    topPadding: _line
    onTriggered: entry.trigger()

    Rectangle {
        x: 9
        width: parent.width - 18
        height: item._line
        color: Theme.line
    }
}
