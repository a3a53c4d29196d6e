import QtQuick

// A button with a text, an icon or both. One Primary button to a page or dialog, and it comes last.
BaseButton {
    id: button

    enum Kind { Normal, Primary, Danger, Quiet }
    property int kind: PushButton.Normal
    property int fontSize: Theme.bodySize

    readonly property bool _solid: kind === PushButton.Primary || kind === PushButton.Danger
    readonly property color _ground: kind === PushButton.Primary ? Theme.fill : kind === PushButton.Danger ? Theme.err
                                   : kind === PushButton.Quiet ? "transparent" : Theme.panel
    readonly property color _down: kind === PushButton.Primary ? Theme.fillDown : kind === PushButton.Danger ? Theme.errDown : Theme.press

    implicitHeight: 48
    padding: 8
    spacing: 8
    icon.width: 22
    icon.color: !enabled ? Theme.off : kind === PushButton.Primary ? Theme.inkFill : kind === PushButton.Danger ? Theme.errInk : Theme.ink

    background: Rectangle {
        radius: Theme.fieldRadius
        color: !button.enabled ? (button._solid ? Theme.hair : "transparent")
             : button.down ? button._down
             : button.hovered ? (button.kind === PushButton.Quiet ? Theme.hover : Theme.between(button._ground, button._down))
             : button._ground
        border.width: button.kind === PushButton.Normal ? 1 : 0
        border.color: button.enabled ? Theme.edge : Theme.line

        FocusRing { shown: button.ringed }
    }
    contentItem: Item {
        readonly property real _content: _iconWidth + label.implicitWidth
        readonly property real _iconWidth: button.icon.name ? button.icon.width + (button.text ? button.spacing : 0) : 0

        implicitWidth: _content + 24 // of padding, given up when the button is narrow
        implicitHeight: label.implicitHeight

        Icon {
            x: Math.max(0, parent.width - parent._content) / 2
            anchors.verticalCenter: parent.verticalCenter
            visible: name !== ""
            name: button.icon.name
            size: button.icon.width
            color: button.icon.color
        }
        TextLabel {
            id: label
            x: parent._iconWidth ? Math.max(0, parent.width - parent._content) / 2 + parent._iconWidth : 0
            width: parent._iconWidth ? Math.min(implicitWidth, parent.width - parent._iconWidth) : parent.width
            horizontalAlignment: Text.AlignHCenter
            height: parent.height
            text: button.text
            size: button.fontSize
            strong: true
            color: button.icon.color
        }
    }
}
