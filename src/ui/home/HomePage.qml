import QtQuick
import QtQuick.Templates as T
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
        currentJob: table.currentJob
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
            visible: search.room >= 200 || search.entered === "" // else it gives way to what is searched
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

            readonly property real besideCompany: company.x + company.width + 12
            readonly property real room: sync.x - 24 - besideCompany

            objectName: "search"
            x: company.visible ? besideCompany : company.x
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(520, sync.x - x - 24)
            icon: "search"
            clearable: true
            placeholder: Texts.of("Home_Search")
            onEnteredChanged: entered ? pause.restart() : page._search("")
            onAccepted: page._search(text)

            Timer {
                id: pause
                interval: 500
                onTriggered: page._search(search.entered)
            }
            Connections {
                target: page.home.jobs
                function onSearchChanged() { // another company has none
                    if (page.home.jobs.search !== search.entered)
                        search.text = page.home.jobs.search
                }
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
    Row {
        id: chips

        readonly property JobFilters filters: page.home.filters

        anchors.left: title.right
        anchors.leftMargin: 28
        anchors.verticalCenter: title.verticalCenter
        spacing: 8

        FilterChip {
            objectName: "datesChip"
            text: chips.filters.datesText
            onClicked: page.home.editFilters()

            Icon { name: "event"; size: 22; color: Theme.ink2 }
        }
        FilterChip {
            id: people
            objectName: "peopleChip"
            entries: chips.filters.people
            several: Texts.of("JobFilter_SeveralPeople")
            onClicked: page.home.editFilters()

            AvatarStack { names: people.chosen.map(person => person.name) }
        }
        FilterChip {
            id: statuses
            objectName: "statusesChip"
            entries: chips.filters.statuses
            several: Texts.of("JobFilter_SeveralStatuses")
            onClicked: page.home.editFilters()

            Row {
                spacing: 3

                Repeater {
                    model: statuses.chosen.slice(0, 5)

                    Rectangle {
                        required property var modelData

                        width: 13
                        height: 13
                        radius: 3
                        color: modelData.color
                    }
                }
            }
        }
        FilterChip {
            objectName: "editFilters"
            quiet: true
            text: Texts.of("JobFilter_Add")
            onClicked: page.home.editFilters()

            Icon { name: "add"; size: 20 }
        }
    }
    JobTable {
        id: table
        anchors.fill: parent
        anchors.topMargin: title.y + title.height
        anchors.margins: page.low ? 8 : 12
        anchors.leftMargin: 16
        anchors.rightMargin: 16
        home: page.home
        now: page.now

        Column {
            readonly property JobListModel jobs: page.home.jobs
            readonly property bool searched: jobs.search !== ""
            readonly property bool filtered: jobs.isFiltered && jobs.total > 0

            objectName: "noJobs"
            anchors.horizontalCenter: parent.horizontalCenter
            y: (parent.height - height) / 2 - 27
            visible: jobs.isEmpty

            Item {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 210
                height: 154
                Icon { name: "emptyJobs"; size: 210; color: Theme.lift }
            }
            TextLabel {
                anchors.horizontalCenter: parent.horizontalCenter
                text: Texts.of(parent.jobs.isUnreadable ? "Home_NotRead" : parent.searched ? "Home_NotFound"
                             : parent.filtered ? "Home_Filtered" : "Home_Empty")
                size: Theme.titleSize
                strong: true
            }
            TextLabel {
                anchors.horizontalCenter: parent.horizontalCenter
                topPadding: 4
                text: parent.jobs.isUnreadable ? Texts.of("Home_NotReadHelp")
                    : parent.searched ? Texts.of(parent.filtered ? "Home_FilteredNotFound" : "Home_NotFoundHelp").arg(parent.jobs.search)
                    : parent.filtered ? Texts.of("Home_FilteredHelp").arg(parent.jobs.total)
                    : Texts.of(Shell.isSyncing ? "Home_EmptySyncing" : "Home_EmptyHelp")
                color: Theme.ink2
                width: Math.min(implicitWidth, table.width - 32)
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
            }
            Item { // a damaged database is no dead end
                width: parent.width
                height: visible ? 64 : 0
                visible: parent.jobs.isUnreadable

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
        anchors.top: title.top
        anchors.topMargin: 4
        toasts: page.home.toasts
    }
}
