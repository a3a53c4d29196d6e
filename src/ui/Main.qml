import QtQuick
import Vardel.Ui

// The window with its start page. All else comes after the first frame, which would wait for its files to be read.
AppWindow {
    id: window

    required property StartPageModel start

    title: "Vardel"
    page: Shell.page
    Component.onCompleted: {
        const room = WindowPlace.room(window)
        minimumWidth = Math.min(minimumWidth, room.width, room.height) // a small screen of large things, which may be turned
        minimumHeight = Math.min(minimumHeight, room.height)
        const tablet = room.width < width || room.height < height
        if (!tablet)
            return show()
        width = Math.max(minimumWidth, room.width * 0.9) // once it is no longer maximised
        height = Math.max(minimumHeight, room.height * 0.9)
        showMaximized()
    }
    onClosing: close => close.accepted = Shell.mayClose()

    Binding {
        target: Theme
        property: "dark"
        value: Shell.isDark
    }
    Loader {
        anchors.fill: parent
        active: Shell.page === "start" || !pages.item?.isHomeReady
        enabled: Shell.page === "start"
        focus: enabled
        sourceComponent: StartPage {
            model: window.start
            isSeen: window.isSeen
            onCompleted: pages.active = true
        }
    }
    Loader {
        id: pages
        anchors.fill: parent
        active: false
        asynchronous: true
        focus: Shell.page !== "start"
        source: "Pages.qml"
        onStatusChanged: if (status === Loader.Error) window.start.pagesFailed()
    }
}
