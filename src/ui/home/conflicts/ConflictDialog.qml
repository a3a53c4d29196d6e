import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The versions of a job that was changed here and in the cloud, and which of them are kept.
DialogCard {
    id: dialog

    required property ConflictDialogModel model
    readonly property ConflictListModel conflicts: model.conflicts
    readonly property bool undecided: conflicts.openCount > 0
    readonly property bool _isNarrow: width < 900 // the comparison stands below the list

    onAboutToShow: list.forceActiveFocus()

    title: Texts.of("Conflicts_Title").arg(model.jobName)
    note: !conflicts.total ? "" : undecided ? Texts.of("Conflicts_StillOpen").arg(conflicts.openCount).arg(conflicts.total)
                                            : Texts.of("Conflicts_AllDecided")
    noteLabel.strong: true
    noteLabel.color: undecided ? Theme.warn : Theme.ok
    width: Math.min(1320, room.width)
    height: Math.min(_isNarrow ? 1200 : 804, room.height)
    scrolls: false
    cancelText: ""
    confirmText: Texts.of("Conflicts_Update")
    confirmEnabled: conflicts.openCount < conflicts.total && !model.isBusy
    cancelEnabled: !model.isBusy
    onConfirmed: model.update()
    onCancelled: model.cancel()

    leftButtons: Row {
        leftPadding: 20
        spacing: 12
        enabled: !dialog.model.isBusy

        PushButton {
            objectName: "allLocal"
            text: Texts.of("Conflicts_AllLocal")
            onClicked: dialog.conflicts.chooseAll(ConflictListModel.KeepLocal)
        }
        PushButton {
            objectName: "allCloud"
            text: Texts.of("Conflicts_AllCloud")
            onClicked: dialog.conflicts.chooseAll(ConflictListModel.KeepCloud)
        }
        PushButton {
            objectName: "resetConflicts"
            kind: PushButton.Quiet
            icon.name: "restart_alt"
            text: Texts.of("Conflicts_Reset")
            onClicked: dialog.conflicts.chooseAll(ConflictListModel.Open)
        }
    }
    moreButtons: [
        PushButton {
            objectName: "cancel"
            enabled: dialog.cancelEnabled
            text: Texts.of("Button_Cancel")
            onClicked: dialog.cancel()
        },
        PushButton {
            objectName: "ignore"
            enabled: dialog.cancelEnabled
            text: Texts.of("Conflicts_Ignore")
            onClicked: dialog.model.ignore()
        }
    ]

    Connections {
        target: dialog.model
        function onClosed() { dialog.close() }
    }

    Item {
        width: parent.width
        height: parent.height

        ListView {
            id: list
            objectName: "conflicts"
            y: 5
            width: dialog._isNarrow ? parent.width : 284 // the scroll bar has a place of its own
            height: dialog._isNarrow ? Math.min(count * 56, Math.round(parent.height * 0.3)) : parent.height - 13
            model: dialog.conflicts
            clip: true
            reuseItems: true
            boundsBehavior: Flickable.StopAtBounds
            activeFocusOnTab: true
            currentIndex: -1
            T.ScrollBar.vertical: SlimScrollBar {}

            property bool byKey: false
            function _walk(step) {
                const from = byKey ? currentIndex : dialog.conflicts.currentRow
                byKey = true
                currentIndex = Math.max(0, Math.min(count - 1, from + step))
                if (currentItem && !currentItem.isHeader)
                    dialog.conflicts.activate(currentIndex)
            }
            Keys.onUpPressed: _walk(-1)
            Keys.onDownPressed: _walk(1)
            Keys.onSpacePressed: if (currentItem && currentItem.isHeader) dialog.conflicts.activate(currentIndex)
            onActiveFocusChanged: byKey = false

            delegate: ConflictRow {
                width: list.width - 16
                chosen: index === dialog.conflicts.currentRow
                current: ListView.isCurrentItem && list.activeFocus && list.byKey
                onClicked: {
                    list.byKey = false
                    dialog.conflicts.activate(index)
                }
            }
        }
        Rectangle {
            x: dialog._isNarrow ? 0 : 292
            y: dialog._isNarrow ? comparison.y - 13 : 5
            width: dialog._isNarrow ? parent.width : 1
            height: dialog._isNarrow ? 1 : parent.height - 13
            color: Theme.hair
        }
        Rectangle {
            y: parent.height + 5
            width: parent.width
            height: 1
            color: Theme.hair
        }
        TextLabel {
            objectName: "noConflicts"
            anchors.centerIn: parent
            visible: dialog.conflicts.total === 0
            text: Texts.of("Conflicts_None")
            color: Theme.ink2
        }
        Item {
            id: comparison
            x: dialog._isNarrow ? 0 : 317
            y: dialog._isNarrow ? list.height + 30 : 5
            width: parent.width - x
            height: parent.height - y
            visible: dialog.conflicts.total > 0

            readonly property bool pictured: dialog.model.hasPictures || dialog.model.hasPhotos
            readonly property int room: choices.y - 11
            readonly property bool hasLine: width < 800 // for what a choice means, below them

            ConflictFactList {
                id: facts
                width: parent.width
                height: !comparison.pictured ? comparison.room : comparison.room < 270 ? 0 : Math.min(wantedHeight, comparison.room - 200)
                visible: height > 0 // else the pictures need the room
                facts: dialog.model.facts
            }
            ConflictSide {
                id: local
                anchors.top: facts.bottom
                anchors.topMargin: 16
                width: (parent.width - 16) / 2
                height: comparison.room - y
                visible: comparison.pictured
                title: Texts.of("Conflicts_ThisComputer")
                isPhoto: dialog.model.hasPhotos
                version: dialog.model.local
                preview.partner: cloud.preview
            }
            ConflictSide {
                id: cloud
                x: local.width + 16
                y: local.y
                width: local.width
                height: local.height
                visible: comparison.pictured
                title: Texts.of("Conflicts_Cloud")
                isPhoto: dialog.model.hasPhotos
                version: dialog.model.cloud
                preview.partner: local.preview
            }
            TextLabel {
                objectName: "notCompared"
                anchors.horizontalCenter: parent.horizontalCenter
                y: facts.wantedHeight + 24
                visible: text !== ""
                text: dialog.model.notCompared
                color: Theme.ink2
            }
            Row {
                id: choices
                anchors.bottom: parent.bottom
                anchors.bottomMargin: comparison.hasLine ? error.height + 9 : 7
                spacing: 36
                enabled: !dialog.model.isBusy

                Repeater {
                    model: ["KeepLocal", "KeepCloud", "KeepBoth"]

                    RadioChoice {
                        required property string modelData
                        readonly property int resolution: ConflictListModel[modelData]

                        objectName: "choose" + modelData
                        autoExclusive: false
                        visible: resolution !== ConflictListModel.KeepBoth || dialog.conflicts.canKeepBoth
                        text: Texts.of("Resolution_" + modelData)
                        checked: dialog.conflicts.resolution === resolution
                        onClicked: {
                            dialog.conflicts.choose(resolution)
                            checked = Qt.binding(() => dialog.conflicts.resolution === resolution)
                        }
                    }
                }
            }
            Row {
                anchors.right: parent.right
                anchors.verticalCenter: choices.verticalCenter
                anchors.verticalCenterOffset: error.anchors.verticalCenterOffset
                spacing: 24
                visible: !error.visible

                TextLabel {
                    objectName: "consequence"
                    visible: text !== ""
                    text: dialog.conflicts.consequence
                    size: Theme.fieldSize
                    color: Theme.ink2
                }
                Row {
                    spacing: 8
                    visible: dialog.model.hasPictures && !dialog.model.local.isDeleted && !dialog.model.cloud.isDeleted

                    Rectangle { anchors.verticalCenter: parent.verticalCenter; width: 22; height: 4; radius: 2; color: Theme.snap }
                    TextLabel { text: Texts.of("Conflicts_Differs"); size: Theme.fieldSize; color: Theme.ink2 }
                }
            }
            TextLabel {
                id: error
                objectName: "conflictError"
                anchors.right: parent.right
                anchors.verticalCenter: choices.verticalCenter
                anchors.verticalCenterOffset: comparison.hasLine ? (choices.height + height) / 2 + 1 : 0
                width: comparison.hasLine ? parent.width : parent.width - choices.width - 24
                visible: text !== ""
                horizontalAlignment: Text.AlignRight
                text: dialog.model.error
                color: Theme.err
                wrapMode: Text.Wrap
                maximumLineCount: 2
            }
        }
    }
}
