import QtQuick

// A value with its caption inside; a tap opens the flyout that changes it. Bind `open` to that flyout.
BaseButton {
    id: field

    property string caption
    property string error // replaces the caption
    property bool open: false
    property int fontSize: Theme.nameSize
    property alias elide: value.elide

    implicitWidth: 140
    implicitHeight: 56
    icon.name: "dialpad"
    Accessible.name: caption + " " + text

    background: FieldFrame {
        open: field.open
        wrong: field.error !== ""
        color: !field.enabled ? Theme.alt : field.down ? Theme.press : Theme.panel

        FocusRing { shown: field.ringed }
    }
    contentItem: Item {
        TextLabel {
            x: 12
            y: 6
            width: sign.x - x
            text: field.error || field.caption
            size: Theme.labelSize
            color: !field.enabled ? Theme.off : field.error ? Theme.err : field.open ? Theme.accentInk : Theme.ink2
        }
        TextLabel {
            id: value
            x: 12
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 7
            width: sign.x - x - 4
            text: field.text
            size: field.fontSize
            strong: true
            maximumLineCount: 1 // of a text of several lines, such as other programs have
        }
        Icon {
            id: sign
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: value.verticalCenter
            anchors.verticalCenterOffset: -1
            name: field.open ? "expand_less" : field.icon.name
            size: 22
            color: field.enabled ? Theme.ink2 : Theme.off
        }
    }
}
