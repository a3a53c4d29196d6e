import QtQuick
import Vardel.Ui

// While a finger holds it, the view stays and what another one drags is for the running command: only so does a finger
// see a preview before it taps.
Chip {
    id: lock

    required property TemplatingPageModel page

    objectName: "panLock"
    implicitWidth: 122
    text: Texts.of("Page_PanLock")
    onPressedChanged: page.isPanLocked = pressed
    onClicked: if (hold.isTap) page.toasts.info(Texts.of("Page_PanLockHelp"))

    Hold {
        id: hold
        parent: lock
    }

    Icon {
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        name: "pan_tool"
        size: 22
    }
    TextLabel {
        x: 44
        height: parent.height
        text: lock.text
    }
}
