import QtQuick
import Vardel.Ui

// The photos of the site: the selected one with what was noted of it, and all others beside it.
DesignerFrame {
    id: root

    page: PhotosPageModel {}
    hasTools: page.isMarkingUp
    menus: [
        ActionMenu { place: "menuFile"; page: root.page },
        ActionMenu { place: "menuJob"; page: root.page },
        LaserMenu { page: root.page },
        ActionMenu { place: "menuPrint"; page: root.page },
        SettingsMenu {},
        HelpMenu {}
    ]
    commandFields: [
        PhotosBar {
            page: root.page
            visible: root.page.isBrowsing
        },
        MarkUpFields { model: markUp }
    ]
    commandButtons: PushButton {
        readonly property bool isTaken: !root.page.isBrowsing // its place, by "Done" or "Cancel"; not when the page opens

        objectName: "syncPhotos"
        height: 56
        visible: !isTaken
        enabled: root.page.canSync
        icon.name: root.page.isSyncing ? "" : "sync"
        text: Texts.of(root.page.isSyncing ? "Photos_Syncing" : "Photos_Sync")
        onIsTakenChanged: if (!isTaken) appeared.restart()
        onClicked: if (!appeared.running) root.page.sync()

        Timer { // where "Done" was: what comes at once is the rest of a double tap on that
            id: appeared
            interval: Application.styleHints.mouseDoubleClickInterval
        }
    }
    hintArea: Qt.rect(0, 0, 0, 0) // nothing lies over the photos
    toastArea: Qt.rect(_all.x, _all.y, _all.width, _all.height)

    readonly property rect _all: freeArea
    readonly property real _clear: { // the height of it that no on-screen keyboard covers
        const covered = height - (Window.window?.clearHeight ?? height)
        return _all.height - Math.max(0, covered - (_commandBelow ? (low ? 64 : 72) + 2 * gap : gap))
    }
    readonly property bool _hasPhotos: (root.page.photos?.count ?? 0) > 0 && !root.page.emptyText

    Setting { id: grouping; group: "Photo"; key: "GroupPhotosBy" }
    Setting { id: several; group: "Photo"; key: "MultiSelect" }

    TextLabel {
        objectName: "noPhotos"
        x: root._all.x + 24
        y: root._all.y
        width: root._all.width - 48
        height: root._all.height
        horizontalAlignment: Text.AlignHCenter
        visible: text
        text: root.page.emptyText
        wrapMode: Text.Wrap
        color: Theme.ink2
    }
    MarkUpModel {
        id: markUp
        page: root.page
    }
    MarkUpView {
        id: marked
        x: root._all.x
        y: root._all.y
        width: root._all.width
        height: root._all.height
        clear: root._clear
        model: markUp
    }
    Connections {
        target: Shell // sleeps soon, or is out of sight: a text begun on a photo is stored
        function onSuspending() { marked.canvas.finishText() }
        function onEnteringBackground() { marked.canvas.finishText() }
    }
    Item {
        id: browsing
        x: root._all.x
        y: root._all.y
        width: root._all.width
        height: root._clear
        visible: root._hasPhotos && !root.page.isMarkingUp

        PhotoCard {
            id: card
            width: Math.max(320, Math.min(splitter.part * parent.width, parent.width - 240))
            height: parent.height
            properties: root.page.properties
        }
        Item {
            id: splitter

            property real part: 0.46 // of the width, for the photo

            x: card.width
            width: 24
            height: parent.height

            Rectangle {
                anchors.centerIn: parent
                width: 4
                height: 48
                radius: 2
                color: grip.pressed ? Theme.accent : Theme.edge
            }
            MouseArea {
                id: grip
                objectName: "photoSplitter"
                anchors { fill: parent; margins: -12; topMargin: 0; bottomMargin: 0 }
                cursorShape: Qt.SplitHCursor
                preventStealing: true
                onPositionChanged: mouse => splitter.part = (mapToItem(browsing, mouse.x, 0).x - splitter.width / 2) / browsing.width
            }
        }
        Item {
            id: all

            property bool wasHeld: false // by the finger that is down: it has done its work

            function take(index) {
                if (!wasHeld)
                    root.page.photos.choose(index)
            }
            function letGo() { wasHeld = false }

            x: splitter.x + splitter.width
            width: parent.width - x
            height: parent.height

            PictureGrid {
                objectName: "photoGrid"
                anchors.fill: parent
                visible: grouping.value !== 1
                model: visible ? root.page.photos : null
                several: several.value ?? false
                fills: true
                onChosen: index => all.take(index)
                onHeld: index => all.take(index)
            }
            GroupedPictures {
                objectName: "photoGroups"
                anchors.fill: parent
                visible: grouping.value === 1
                model: visible ? root.page.photos : null
                several: several.value ?? false
                fills: true
                onChosen: index => all.take(index)
                onHeld: index => all.take(index)
            }
            Item { // above the photos, which keep a press for themselves
                anchors.fill: parent

                PointHandler {
                    onActiveChanged: {
                        active ? hold.restart() : hold.stop()
                        if (!active)
                            Qt.callLater(all.letGo) // after the click
                    }
                    onPointChanged: {
                        const way = point.position
                        if (Math.hypot(way.x - point.pressPosition.x, way.y - point.pressPosition.y) > 10)
                            hold.stop()
                    }
                }
                Timer {
                    id: hold
                    interval: 1500
                    onTriggered: {
                        all.wasHeld = !several.value
                        several.value = true
                    }
                }
            }
        }
    }
}
