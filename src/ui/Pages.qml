import QtQuick
import Vardel.Ui

// What follows the start page. Pages are made piece by piece between frames, and the one before stays until the next
// is there.
FocusScope {
    id: pages

    focus: true

    readonly property bool isHomeReady: home.status === Loader.Ready
    readonly property var designers: [templating, nesting, photos]

    // Nothing changes before a page is there, also when the user has gone on: it takes the session over, and Qt crashes
    // on pages that go half made.
    function _open() {
        if ([home, ...designers].some(page => page.status === Loader.Loading))
            return
        home.active = Shell.page !== "start" // the list stays as it is while a job is open
        const next = designers.find(designer => designer.page === Shell.page)
        next ? next.active = true : _leave()
    }
    function _leave(next) {
        for (const designer of designers) {
            if (next && designer.item && designer !== next)
                next.item.page.toasts.takeOver(designer.item.page.toasts)
            designer.active = designer === next
        }
    }

    Component.onCompleted: _open()
    Connections {
        target: Shell
        function onPageChanged() { pages._open() }
    }
    Loader {
        id: home
        anchors.fill: parent
        active: false
        asynchronous: true
        visible: pages.isHomeReady && (Shell.page === "home" || !pages.designers.some(page => page.status === Loader.Ready))
        focus: Shell.page === "home"
        sourceComponent: HomePage {}
        onLoaded: pages._open()
    }
    MouseArea { // who opens another page no longer uses the one shown
        anchors.fill: parent
        z: 1
        visible: pages.designers.some(page => page.status === Loader.Loading)
    }

    component Designer: Loader {
        id: loader
        required property string page

        anchors.fill: parent
        active: false
        asynchronous: true
        visible: status === Loader.Ready
        focus: Shell.page === page
        onLoaded: {
            pages._leave(loader)
            pages._open()
        }
    }
    Designer {
        id: templating
        page: "templating"
        sourceComponent: TemplatingPage {}
    }
    Designer {
        id: nesting
        page: "nesting"
        sourceComponent: NestingPage {}
    }
    Designer {
        id: photos
        page: "photos"
        sourceComponent: PhotosPage {}
    }
}
