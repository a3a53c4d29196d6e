import QtQuick

// Ground and border of everything that can be filled in.
Rectangle {
    property bool open: false
    property bool wrong: false

    radius: Theme.fieldRadius
    color: enabled ? Theme.panel : Theme.alt
    border.width: open || wrong ? 2 : 1
    border.color: !enabled ? Theme.line : wrong ? Theme.err : open ? Theme.accent : Theme.edge
}
