import QtQuick

// A mark with a text beside it, in a target that a finger finds.
BaseButton {
    id: choice

    property bool wrong: false
    property int markWidth: 26
    default property alias between: slot.data // between mark and text, such as an avatar

    readonly property color markBorder: !enabled ? Theme.line : wrong ? Theme.err : Theme.edge
    readonly property color markGround: !enabled ? Theme.alt : down ? Theme.press : Theme.panel

    implicitHeight: 48
    checkable: true
    takesReturn: false // it belongs to the dialog around
    spacing: 12

    contentItem: Item {
        implicitWidth: slot.x + slot.width + (choice.text ? (slot.width ? choice.spacing : 0) + label.implicitWidth : slot.width ? 0 : -choice.spacing)
        implicitHeight: label.implicitHeight

        Row {
            id: slot
            x: choice.markWidth + choice.spacing
            anchors.verticalCenter: parent.verticalCenter
            spacing: choice.spacing
        }
        TextLabel {
            id: label
            x: slot.x + (slot.width ? slot.width + choice.spacing : 0)
            width: Math.min(implicitWidth, parent.width - x)
            height: parent.height
            text: choice.text
        }
    }
}
