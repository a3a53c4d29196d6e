import QtQuick
import Vardel.Ui

// All that is noted about a job beside its pages.
DialogCard {
    id: dialog

    required property JobDetailsModel model

    readonly property real _least: Math.min(472, space)
    readonly property var _list: model.entries[tabs.currentIndex - 2] ?? null // of which there may be several

    title: Texts.of("Details_Title")
    note: model.title
    width: Math.min(1080, room.width)
    height: Math.min(width < 1080 ? 960 : 720, room.height) // whatever it shows: the tabs stay under the finger
    error: model.error
    confirmText: Texts.of("Button_Save")
    takesEscape: false
    takesReturn: false
    onAboutToHide: pages.isLeaving = true
    onClosed: { // goes in pieces: all at once takes longer than a frame
        model.entries.forEach(list => list.clear())
        pages.isCleared = true
    }
    onConfirmed: model.check() ? _save() : question.open()

    function hasUnsaved() { return model.isChanged() }
    function _save() {
        if (model.save())
            close()
    }

    top: Item {
        width: dialog.availableWidth
        height: add.visible ? add.y + 48 : 48

        SegmentTabs {
            id: tabs
            objectName: "detailsTabs"
            width: Math.min(implicitWidth, parent.width)
            model: [Texts.of("Details_JobInfo"), Texts.of("Details_Checklist"), ...dialog.model.entries.map(entry => entry.name),
                    Texts.of("Details_Notes")]
            mistakes: dialog.model.mistakes
            onCurrentIndexChanged: dialog.showTop()
        }
        PushButton {
            id: add
            objectName: "addEntry"
            anchors.right: parent.right
            y: tabs.width + 12 + width <= parent.width ? 0 : 60 // below the tabs where there is no room beside them
            visible: dialog._list !== null
            icon.name: "add"
            text: dialog._list?.name ?? ""
            onClicked: dialog._list.add()
            onDoubleClicked: {} // a double tap adds one
        }
    }
    leftButtons: PushButton {
        objectName: "resetDetails"
        kind: PushButton.Quiet
        icon.name: "restart_alt"
        text: Texts.of("Details_Reset")
        onClicked: dialog.model.reset()
    }

    DetailsQuestion {
        id: question
        parent: dialog.contentItem
        x: parent.width - width
        y: parent.height - height - 56
        title: Texts.of("Details_Mistakes")
        message: Texts.of("Details_MistakesHelp")
        cancelText: Texts.of("Button_Back")
        confirmText: Texts.of("Details_SaveAnyway")
        onConfirmed: dialog._save()
    }
    LazyStack {
        id: pages
        width: parent.width
        height: Math.max(implicitHeight, dialog._least)
        current: tabs.currentIndex

        LazyPart {
            index: 0
            sourceComponent: JobInfoDetails { model: dialog.model }
        }
        LazyPart {
            index: 1
            sourceComponent: DetailsFlow { fields: dialog.model.checklist.fieldsOf("") }
        }
        Repeater {
            model: dialog.model.entries

            LazyPart {
                id: entries
                required property DetailsEntries modelData
                place: index + 2
                sourceComponent: DetailsEntryList { model: entries.modelData; isLeaving: pages.isLeaving }
            }
        }
        LazyPart {
            index: 5
            sourceComponent: InputArea {
                objectName: "detailsNotes"
                height: dialog._least
                label: Texts.of("Details_Notes")
                text: dialog.model.notes
                onEdited: dialog.model.notes = text
            }
        }
    }
}
