import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Vardel.Ui

// The jobs of the company, and the way to new ones.
FocusScope {
    id: page

    readonly property HomePageModel home: HomePageModel {}
    readonly property bool low: height < 840
    property date now: new Date()
    readonly property bool _free: visible && !T.Overlay.overlay?.visible

    function _search(text) {
        pause.stop()
        home.jobs.search = text
    }

    Binding {
        target: page.home
        property: "isFree"
        value: page._free
    }
    Timer {
        interval: 60000
        running: page.visible
        repeat: true
        triggeredOnStart: true
        onTriggered: page.now = new Date()
    }
    Rectangle {
        anchors.fill: parent
        color: Theme.canvas
    }
    HomeTitleBar {
        id: titleBar
        width: parent.width
        home: page.home
        now: page.now
    }
    Rectangle {
        id: bar
        anchors.top: titleBar.bottom
        width: parent.width
        height: page.low ? 56 : 64
        color: Theme.bar

        ChoiceField {
            id: company
            objectName: "company"
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 264
            icon: "business"
            strong: true
            combo.Accessible.name: Texts.of("Home_Company")
            model: page.home.companies
            textRole: "name"
            currentIndex: page.home.companyIndex
            onActivated: index => {
                page.home.chooseCompany(index)
                currentIndex = Qt.binding(() => page.home.companyIndex) // until it is the active one
            }
        }
        InputField {
            id: search
            objectName: "search"
            anchors.left: company.right
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(520, sync.x - x - 24)
            icon: "search"
            clearable: true
            placeholder: Texts.of("Home_Search")
            onEdited: text ? pause.restart() : page._search("")
            onAccepted: page._search(text)

            Timer {
                id: pause
                interval: 500
                onTriggered: page._search(search.text)
            }
            Connections {
                target: page.home.jobs
                function onSearchChanged() { search.text = page.home.jobs.search } // another company has none
            }
        }
        PushButton {
            id: sync
            objectName: "sync"
            anchors.right: newJob.left
            anchors.rightMargin: 11
            anchors.verticalCenter: parent.verticalCenter
            enabled: Shell.isCloudConnected && Shell.canSync
            icon.name: "sync"
            text: Texts.of("Home_Sync")
            onClicked: page.home.synchronizeAll()
        }
        PushButton {
            id: newJob
            objectName: "newJob"
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            kind: PushButton.Primary
            enabled: page.home.canTemplate
            icon.name: "add"
            text: Texts.of("Home_NewJob")
            onClicked: page.home.createJob("Show")
        }
    }
    TextLabel {
        id: title
        x: 16
        anchors.top: bar.bottom
        height: page.low ? 56 : 64
        text: Texts.of("Home_Jobs")
        size: Theme.pageTitleSize
        strong: true
    }
    JobTable {
        id: table
        anchors.fill: parent
        anchors.topMargin: title.y + title.height
        anchors.margins: page.low ? 8 : 12
        anchors.leftMargin: 16
        anchors.rightMargin: 16
        jobs: page.home.jobs
        now: page.now
        onOpened: jobId => page.home.openJob(jobId)
        onEdited: jobId => page.home.dialog.edit(jobId)

        Column {
            readonly property bool searched: page.home.jobs.search !== ""

            objectName: "noJobs"
            anchors.horizontalCenter: parent.horizontalCenter
            y: (parent.height - height) / 2 - 27
            visible: page.home.jobs.isEmpty

            Item {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 210
                height: 154
                Icon { name: "emptyJobs"; size: 210; color: Theme.lift }
            }
            TextLabel {
                anchors.horizontalCenter: parent.horizontalCenter
                text: Texts.of(page.home.jobs.isUnreadable ? "Home_NotRead" : parent.searched ? "Home_NotFound" : "Home_Empty")
                size: Theme.titleSize
                strong: true
            }
            TextLabel {
                anchors.horizontalCenter: parent.horizontalCenter
                topPadding: 4
                text: page.home.jobs.isUnreadable ? Texts.of("Home_NotReadHelp")
                                      : parent.searched ? Texts.of("Home_NotFoundHelp").arg(page.home.jobs.search)
                                      : Texts.of(Shell.isSyncing ? "Home_EmptySyncing" : "Home_EmptyHelp")
                color: Theme.ink2
                width: Math.min(implicitWidth, table.width - 32)
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
            }
            Item { // a damaged database is no dead end
                width: parent.width
                height: visible ? 64 : 0
                visible: page.home.jobs.isUnreadable

                PushButton {
                    objectName: "fetchAgain"
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    kind: PushButton.Primary
                    text: Texts.of("Start_ResetNow")
                    onClicked: Shell.resetData()
                }
            }
        }
    }
    ToastStack {
        anchors.right: parent.right
        anchors.rightMargin: 28
        anchors.top: table.top
        anchors.topMargin: 12
        toasts: page.home.toasts
    }
}
