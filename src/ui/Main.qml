import QtQuick
import Vardel.Ui

// The window with its start page. All else comes after the first frame, which would wait for its files to be read.
AppWindow {
    id: window

    required property StartPageModel start

    title: "Vardel"
    page: Shell.page
    Component.onCompleted: _fitScreen() ? show() : showMaximized()
    onScreenRoomChanged: {
        settling.isDue = true
        settling.restart()
    }
    onVisibilityChanged: settling.restart() // its screen may have become smaller while it was maximized

    Timer {
        id: settling // Qt tells of one screen after the other
        property bool isDue: false // else the window stays where the user has put it
        interval: 300
        onTriggered: {
            if (window.visibility !== Window.Windowed || !isDue)
                return
            isDue = false
            if (!WindowPlace.isLost(window))
                return
            const room = window.screenRoom
            window._fitScreen()
            window.x = room.x + (room.width - window.width) / 2
            // An upright screen is turned back, where a window from its middle would hang below the edge.
            window.y = room.y + Math.min(40, (room.height - window.height) / 2)
        }
    }

    // False: the window was larger.
    function _fitScreen() {
        const room = WindowPlace.room(window)
        const fits = width <= room.width && height <= room.height
        if (width > room.width)
            width = Math.max(minimumWidth, room.width * 0.9)
        if (height > room.height)
            height = Math.max(minimumHeight, room.height * 0.9)
        return fits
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
