import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Brings pages of another job into this one: which job, what becomes of its edge styles, which pages.
AssistantDialog {
    id: dialog

    required property OtherJobPages model
    readonly property bool _fromFile: model.fileName !== ""
    property bool _comesBack: false

    function _skipStyles() {
        if (step === styles && model.pages && !model.styles)
            next()
    }

    name: _fromFile ? Texts.of("OtherJob_FromFile").arg(model.fileName) : Texts.of("Action_insertFromJob")
    width: Math.min(760, room.width)
    height: Math.min(680, room.height)
    onFinished: {
        model.isConfirmed = true
        close()
    }
    Component.onCompleted: if (_fromFile) jobs.parent = null

    leftButtons: SelectAllButton {
        visible: dialog.step === pages
        clears: dialog.model.pages?.pickedCount > 0
        onClicked: dialog.model.pages.toggleAll()
    }

    Connections {
        target: dialog.model
        function onChanged() { dialog._skipStyles() }
    }

    component Note: TextLabel {
        width: parent.width
        visible: text !== ""
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        color: dialog.model.error ? Theme.err : Theme.ink2
    }

    AssistantStep {
        id: jobs
        height: dialog.space
        isReady: dialog.model.pages !== null

        InputField {
            id: search
            objectName: "searchJobs"
            width: parent.width
            icon: "search"
            placeholder: Texts.of("OtherJob_Search")
            clearable: true
            onEnteredChanged: dialog.model.search(entered)
            isFirst: true
        }
        ListView {
            id: list

            readonly property date now: new Date()

            objectName: "otherJobs"
            y: 60
            width: parent.width
            height: parent.height - y - (reason.visible ? reason.height + 8 : 0)
            model: dialog.model.jobs
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            activeFocusOnTab: true // one stop: the arrows go from job to job
            highlightMoveDuration: 0
            T.ScrollBar.vertical: SlimScrollBar {}

            delegate: ListRow {
                id: row

                required property var model

                objectName: "otherJob:" + model.name
                width: list.width
                height: 54
                focusPolicy: Qt.NoFocus
                takesReturn: !chosen // else it goes on
                text: model.name
                chosen: model.jobId === dialog.model.jobId
                ticked: false
                onClicked: dialog.model.choose(model.jobId)

                leading: Avatar {
                    visible: name !== ""
                    name: row.model.updatedBy
                }
                trailing: [
                    TextLabel {
                        width: 90
                        height: 24
                        text: row.model.reference
                        size: Theme.noteSize
                        color: Theme.ink2
                    },
                    TextLabel {
                        width: 104
                        height: 24
                        text: Texts.ago(row.model.updatedAt, list.now)
                        size: Theme.noteSize
                        color: Theme.ink2
                    },
                    TextLabel {
                        width: 84
                        height: 24
                        text: row.model.pageCount === 1 ? Texts.of("OtherJob_OnePage") : Texts.of("OtherJob_PageCount").arg(row.model.pageCount)
                        size: Theme.noteSize
                        color: Theme.ink2
                    },
                    Item {
                        width: 24
                        height: 24

                        Icon {
                            name: row.chosen ? "check" : ""
                            color: Theme.accentInk
                        }
                    }
                ]
            }
        }
        Note {
            objectName: "noOtherJob"
            y: 76
            text: list.count === 0 && search.entered ? Texts.of("Home_NotFound") : ""
        }
        Note {
            id: reason
            anchors.bottom: parent.bottom
            text: dialog.model.error
        }
    }
    AssistantStep {
        id: styles
        title: Texts.of("OtherJob_Styles")
        isReady: dialog.model.pages !== null
        onEntered: {
            const back = dialog._comesBack
            dialog._comesBack = false
            if (back && !dialog._fromFile)
                dialog.show(0)
            else
                dialog._skipStyles()
        }

        Column {
            width: parent.width
            spacing: 12

            Note {
                objectName: "otherJobNote"
                text: dialog.model.error || (dialog.model.styles ? Texts.of("OtherJob_StylesHelp") : dialog.model.progress)
            }
            StyleMapList {
                width: parent.width
                visible: dialog.model.styles !== null
                model: dialog.model.styles
                heading: Texts.of("OtherJob_TheirStyle")
                leftOut: Texts.of("OtherJob_NoStyle")
            }
        }
    }
    AssistantStep {
        id: pages
        title: Texts.of("OtherJob_Pages")
        height: dialog.space
        isReady: dialog.model.pages?.pickedCount > 0
        mayGoBack: !dialog._fromFile || dialog.model.styles !== null
        onExited: dialog._comesBack = true

        Note {
            id: picked
            text: [Texts.of("Pages_Picked").arg(dialog.model.pages?.pickedCount).arg(dialog.model.pages?.count), dialog.model.pages?.message].filter(part => part).join("\n")
        }
        PictureGrid {
            objectName: "pickPages"
            y: picked.height + 12
            x: -gap
            width: parent.width + gap
            height: parent.height - y - (removes.visible ? removes.height + 8 : 0)
            model: dialog.model.pages
            several: true
            onChosen: index => dialog.model.pages.toggle(index)
        }
        TickBox {
            id: removes
            objectName: "removePages"
            anchors.bottom: parent.bottom
            visible: dialog.model.canRemove
            text: Texts.of("OtherJob_Remove")
            checked: dialog.model.removes
            onToggled: dialog.model.removes = checked
        }
    }
}
