import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The list of jobs with its column heads, which order it.
Card {
    id: table

    required property HomePageModel home
    required property date now
    readonly property JobListModel jobs: home.jobs
    readonly property string currentJob: list.currentItem?.jobId ?? "" // reached last by keys or for its menu
    readonly property bool narrow: width < 1200 // for the names of people
    readonly property bool showsPeople: width >= 760 // else the names of the jobs need that room

    // Left edges of the columns after the name, and where the last one ends.
    readonly property var columns: {
        const widths = !showsPeople ? [84, 0, 110, 134, 48, 62]
                     : width < 960 ? [96, 100, 110, 140, 60, 66]
                     : narrow ? [120, 104, 128, 152, 72, 72]
                     : width < 1368 ? [120, 208, 128, 152, 72, 72] : [168, 248, 168, 168, 104, 152]
        const edges = {}
        let x = width - widths.reduce((sum, each) => sum + each, 0)
        for (const [i, name] of ["reference", "updatedBy", "updated", "status", "pages", "end"].entries()) {
            edges[name] = x
            x += widths[i]
        }
        return edges
    }

    floating: false
    onVisibleChanged: if (!visible) menu.close() // another page came while it was open

    Repeater {
        model: [
            { name: "Name", column: JobListModel.Name, left: 24 },
            { name: "Reference", column: JobListModel.Reference, left: table.columns.reference },
            { name: "UpdatedBy", column: JobListModel.UpdatedBy, left: table.columns.updatedBy },
            { name: "Updated", column: JobListModel.UpdatedAt, left: table.columns.updated },
            { name: "Status", column: JobListModel.Status, left: table.columns.status },
            { name: "Pages", column: JobListModel.Pages, right: table.columns.end }
        ]

        BaseButton {
            id: head

            required property var modelData
            readonly property bool sorts: table.jobs.sortBy === modelData.column

            objectName: "sort" + modelData.name
            x: (modelData.left ?? Math.floor(modelData.right - caption.implicitWidth)) - 8
            width: implicitContentWidth + 16
            height: 44
            leftPadding: 8
            visible: !table.jobs.isEmpty && (table.showsPeople || modelData.column !== JobListModel.UpdatedBy)
            text: Texts.of("Home_Column_" + modelData.name)
            onClicked: table.jobs.sort(modelData.column)

            background: Rectangle {
                radius: Theme.fieldRadius
                color: head.down ? Theme.press : head.hovered ? Theme.hover : "transparent"
                border.width: head.ringed ? 3 : 0
                border.color: Theme.accent
            }
            contentItem: Item {
                implicitWidth: caption.implicitWidth + (head.sorts ? 24 : 0)

                TextLabel {
                    id: caption
                    height: parent.height
                    text: head.text
                    size: Theme.fieldSize
                    strong: true
                    color: head.sorts ? Theme.ink : Theme.ink2
                }
                Icon {
                    x: caption.width + 4
                    anchors.verticalCenter: parent.verticalCenter
                    visible: head.sorts
                    name: table.jobs.isAscending ? "arrow_upward" : "arrow_downward"
                    size: 18
                }
            }
        }
    }
    Rectangle {
        x: 1
        y: 44
        width: parent.width - 2
        height: 1
        visible: !table.jobs.isEmpty
        z: 1
        color: Theme.hair
    }
    ListView {
        id: list
        objectName: "jobs"
        anchors.fill: parent
        anchors.topMargin: 44
        anchors.rightMargin: 1
        model: table.jobs
        clip: true
        reuseItems: true
        boundsBehavior: Flickable.StopAtBounds
        activeFocusOnTab: true
        currentIndex: -1
        onContentYChanged: _readOn()
        Keys.onReturnPressed: currentItem?.opened()
        Keys.onEnterPressed: currentItem?.opened()
        Keys.onMenuPressed: currentItem?.openMenu()
        Keys.onPressed: event => {
            event.accepted = event.key === Qt.Key_F10 && event.modifiers === Qt.ShiftModifier
            if (event.accepted)
                currentItem?.openMenu()
        }
        onActiveFocusChanged: if (activeFocus && currentIndex < 0) currentIndex = 0
        T.ScrollBar.vertical: SlimScrollBar { padding: 3; topPadding: 8 }

        function _readOn() { // before the end is in sight
            if (contentY - originY + 4 * height > contentHeight)
                table.jobs.readOn()
        }
        Connections {
            target: table.jobs
            function onCountChanged() { list._readOn() }
            function onModelReset() { list.currentIndex = list.activeFocus ? 0 : -1 } // other jobs
        }

        delegate: JobRow {
            width: ListView.view.width
            columns: table.columns
            narrow: table.narrow
            now: table.now
            current: ListView.isCurrentItem && list.activeFocus
            onOpened: table.home.openJob(jobId)
            onMenuWanted: (by, at) => {
                list.currentIndex = index
                table.home.askRights(jobId)
                menu.jobId = jobId
                menu.parent = by
                menu.at = at
                menu.open()
                menu.contentItem.forceActiveFocus() // for Up before an entry is reached
            }
        }
    }
    FlyoutMenu {
        id: menu

        property string jobId
        property var at: null // in its parent, else below that

        x: at ? at.x : parent ? parent.width - width : 0
        y: at ? at.y + 8 : parent ? parent.height : 0

        MenuEntry {
            objectName: "editJob"
            text: Texts.of("Home_Menu_JobProperties")
            icon.name: "description"
            enabled: table.home.rights.includes("edit")
            onTriggered: table.home.dialog.edit(menu.jobId)
        }
        MenuEntry {
            objectName: "duplicateJob"
            text: Texts.of("Home_Menu_DuplicateJob")
            icon.name: "content_copy"
            enabled: table.home.rights.includes("duplicate")
            onTriggered: table.home.dialog.duplicate(menu.jobId)
        }
        MenuEntry {
            objectName: "exportJob"
            text: Texts.of("Home_Menu_ExportJob")
            icon.name: "folder_zip"
            enabled: table.home.canExport
            onTriggered: table.home.exportJob(menu.jobId)
        }
        MenuLine {}
        MenuEntry {
            objectName: "deleteJob"
            text: Texts.of("Home_Menu_DeleteJob")
            icon.name: "delete"
            danger: true
            enabled: table.home.rights.includes("delete")
            onTriggered: table.home.deleteJob(menu.jobId)
        }
    }
}
