import QtQuick
import QtQuick.Window
import Vardel.Ui

AppWindow {
    id: window

    required property StartPageModel start

    title: "Vardel"
    Component.onCompleted: {
        const tablet = Screen.width >= minimumWidth && (Screen.width < width || Screen.height < height)
        tablet ? showMaximized() : show()
    }
    onClosing: Shell.closing()

    Binding {
        target: Theme
        property: "dark"
        value: Shell.isDark
    }
    // Pages are made piece by piece between frames, and the one before stays until the next is there.
    Loader {
        anchors.fill: parent
        active: Shell.page === "start" || home.status !== Loader.Ready
        enabled: Shell.page === "start"
        focus: enabled
        sourceComponent: StartPage { model: window.start }
    }
    Loader {
        id: home
        anchors.fill: parent
        active: Shell.page !== "start" // the list stays as it is while a job is open
        asynchronous: true
        visible: status === Loader.Ready && (Shell.page === "home" || templating.status !== Loader.Ready)
        focus: Shell.page === "home"
        sourceComponent: HomePage {}
    }
    MouseArea { // who opens a job no longer uses the list
        anchors.fill: parent
        enabled: templating.status === Loader.Loading
    }
    Loader {
        id: templating
        anchors.fill: parent
        active: Shell.page === "templating"
        asynchronous: true
        visible: status === Loader.Ready
        focus: active
        sourceComponent: TemplatingPage {}
    }
    ProgramDialogs {}
}
