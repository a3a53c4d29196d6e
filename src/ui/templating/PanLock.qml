import QtQuick
import Vardel.Ui

// While it is on, one finger moves the view.
Chip {
    id: lock

    required property var page

    objectName: "panLock"
    implicitWidth: 122
    checkable: true
    checked: page.isPanLocked
    text: Texts.of("Page_PanLock")
    onToggled: page.isPanLocked = checked

    Icon {
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        name: "pan_tool"
        size: 22
        color: lock.checked ? Theme.accentInk : Theme.ink
    }
    TextLabel {
        x: 44
        height: parent.height
        text: lock.text
        strong: lock.checked
        color: lock.checked ? Theme.accentInk : Theme.ink
    }
}
