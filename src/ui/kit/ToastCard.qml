import QtQuick
import Vardel.Ui

// One message: its kind as icon and colour, a title, the rest in words, and a way to close it.
Card {
    id: toast

    property int kind: Toasts.Information
    property string title
    property string synopsis
    property string details

    signal closed

    readonly property var _look: ({
        [Toasts.Success]: { icon: "check_circle", ink: Theme.ok, ground: Theme.okSoft },
        [Toasts.Error]: { icon: "error", ink: Theme.err, ground: Theme.errSoft },
        [Toasts.Information]: { icon: "info", ink: Theme.accentInk, ground: Theme.soft },
        [Toasts.Warning]: { icon: "warning", ink: Theme.warn, ground: Theme.warnSoft }
    })[kind]

    implicitWidth: 320
    implicitHeight: Math.max(64, words.height + 16)
    radius: Theme.tileRadius
    Accessible.role: Accessible.AlertMessage
    Accessible.name: title + ". " + synopsis

    Rectangle {
        x: 8
        y: 8
        visible: toast._look !== undefined
        width: 48
        height: parent.height - 16
        radius: Theme.fieldRadius
        color: toast._look?.ground ?? "transparent"

        Icon {
            anchors.centerIn: parent
            name: toast._look?.icon ?? ""
            size: 26
            color: toast._look?.ink ?? Theme.ink
        }
    }
    Column {
        id: words
        x: toast._look ? 68 : 16
        width: toast.width - x - 48
        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: -1
        spacing: 2

        TextLabel {
            width: parent.width
            text: toast.title
            strong: true
            wrapMode: Text.Wrap
            maximumLineCount: 2
        }
        TextLabel {
            width: parent.width
            visible: text !== ""
            text: (toast.synopsis + (toast.details ? "\n" + toast.details : "")).replace(/[/_]/g, "$&\u200b") // paths break there
            size: Theme.fieldSize
            color: Theme.ink2
            wrapMode: Text.Wrap
            maximumLineCount: 7
        }
    }
    IconButton {
        objectName: "closeToast"
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        icon.name: "close"
        icon.width: 20
        Accessible.name: Texts.of("Kit_Close")
        onClicked: toast.closed()
    }
}
