import QtQuick
import QtQuick.Window
import Vardel.Ui

// The window with its start page. All else comes after the first frame, which would wait for its files to be read.
AppWindow {
    id: window

    required property StartPageModel start

    title: "Vardel"
    page: Shell.page
    Component.onCompleted: {
        minimumWidth = Math.min(minimumWidth, Screen.width) // a small screen of large things
        minimumHeight = Math.min(minimumHeight, Screen.height)
        const tablet = Screen.width < width || Screen.height < height
        tablet ? showMaximized() : show()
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
    }
}
