import QtQuick
import QtQuick.Templates as T

// One entry of a FlyoutMenu. A checkable one shows its tick where others show an icon. The keys reach what is
// invisible: disable it, too.
T.MenuItem {
    id: entry

    property bool danger: false
    property string shortcut

    readonly property string _icon: checkable ? (checked ? "check" : "") : icon.name
    readonly property color _ink: !enabled ? Theme.off : danger ? Theme.err : Theme.ink

    implicitWidth: 50 + caption.implicitWidth + (keys.text ? keys.implicitWidth + 24 : 0) + (subMenu ? 36 : 20)
    implicitHeight: visible ? 50 : 0
    hoverEnabled: Theme.hasMouse

    background: Rectangle {
        radius: Theme.fieldRadius
        color: entry.down || (entry.highlighted && !pointer.hovered) ? Theme.press
             : entry.highlighted ? Theme.hover : "transparent"
        HoverHandler { id: pointer }
    }
    contentItem: Item {
        Icon {
            x: 12
            anchors.verticalCenter: parent.verticalCenter
            name: entry._icon
            color: entry._ink
        }
        TextLabel {
            id: caption
            x: 51
            width: parent.width - x - 12
            height: parent.height
            text: entry.text
            color: entry._ink
        }
        TextLabel {
            id: keys
            anchors.right: parent.right
            anchors.rightMargin: 16
            height: parent.height
            text: entry.shortcut
            size: Theme.fieldSize
            color: entry.enabled ? Theme.ink2 : Theme.off
        }
    }
    arrow: Icon {
        x: entry.width - width - 8
        y: (entry.height - height) / 2
        visible: entry.subMenu !== null
        name: "chevron_right"
        color: entry.enabled ? Theme.ink2 : Theme.off
    }
}
