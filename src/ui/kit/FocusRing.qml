import QtQuick

// Shows round a control that got the keyboard's focus by keyboard.
Rectangle {
    property bool shown: false
    property int controlRadius: Theme.fieldRadius

    anchors.fill: parent
    anchors.margins: -4
    visible: shown
    color: "transparent"
    radius: controlRadius - anchors.margins
    border.width: 3
    border.color: Theme.accent
}
