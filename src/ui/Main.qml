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
    Loader {
        anchors.fill: parent
        active: Shell.page === "start"
        focus: active
        sourceComponent: StartPage { model: window.start }
    }
    Loader {
        anchors.fill: parent
        active: Shell.page !== "start" // the list stays as it is while a job is open
        visible: Shell.page === "home"
        focus: visible
        sourceComponent: HomePage {}
    }
    Loader {
        anchors.fill: parent
        active: Shell.page === "templating"
        focus: active
        sourceComponent: TemplatingPage {}
    }
}
