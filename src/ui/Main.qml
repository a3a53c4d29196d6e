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
    onClosing: close => close.accepted = Shell.mayClose()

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
        visible: status === Loader.Ready && (Shell.page === "home" || !window.designers.some(page => page.visible))
        focus: Shell.page === "home"
        sourceComponent: HomePage {}
    }
    MouseArea { // who opens another page no longer uses the one shown
        anchors.fill: parent
        z: 1
        enabled: window.designers.some(page => page.status === Loader.Loading)
    }

    component Designer: Loader {
        required property string page

        anchors.fill: parent
        active: false
        asynchronous: true
        visible: status === Loader.Ready
        focus: Shell.page === page
        onLoaded: window._leaveOthers()
    }
    readonly property var designers: [templating]
    function _leaveOthers() {
        for (const designer of designers)
            designer.active = designer.active && designer.page === Shell.page
    }
    Connections {
        target: Shell
        function onPageChanged() {
            const next = window.designers.find(designer => designer.page === Shell.page)
            next ? next.active = true : window._leaveOthers()
        }
    }
    Designer {
        id: templating
        page: "templating"
        sourceComponent: TemplatingPage {}
    }
    ProgramDialogs {}
}
