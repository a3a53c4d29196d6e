import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Names, order and removal of the quick actions. Every change counts at once.
DialogCard {
    id: dialog

    required property QuickActionsModel model

    title: Texts.of("QuickActions_Edit")
    cancelText: Texts.of("Button_Close")
    width: Math.min(560, room.width)
    height: Math.min(640, room.height)
    scrolls: false
    onOpened: list.positionViewAtIndex(list.currentIndex, ListView.Contain)
    Component.onCompleted: _choose(model.chosen)

    function _choose(index) {
        list.currentIndex = index
        name.text = model.nameOf(index)
    }
    function _walk(step) {
        _choose(Math.max(0, Math.min(list.count - 1, list.currentIndex + step)))
        list.positionViewAtIndex(list.currentIndex, ListView.Contain)
    }
    function _move(to) {
        model.move(list.currentIndex, to)
        list.positionViewAtIndex(to, ListView.Contain)
    }

    ListView {
        id: list

        readonly property bool scrolls: contentHeight > height // also while a row is dragged

        width: parent.width
        height: fields.y - 16
        model: dialog.model
        currentIndex: -1
        highlightFollowsCurrentItem: false
        activeFocusOnTab: true // one stop: the arrows choose
        keyNavigationEnabled: false // it would leave the name of the one before in its field
        Keys.onUpPressed: dialog._walk(-1)
        Keys.onDownPressed: dialog._walk(1)
        boundsBehavior: Flickable.StopAtBounds
        interactive: scrolls
        clip: scrolls
        T.ScrollBar.vertical: SlimScrollBar {}
        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 120 } }

        TextLabel {
            width: parent.width
            visible: list.count === 0
            text: Texts.of("QuickActions_None")
            wrapMode: Text.Wrap
            color: Theme.ink2
        }
        delegate: ListRow {
            id: row

            required property int index
            required property var model

            objectName: "editedAction" + index
            width: list.width
            height: 56
            z: drag.isMoving ? 1 : 0
            chosen: index === list.currentIndex || drag.isMoving
            ticked: false
            focusPolicy: Qt.NoFocus
            text: model.name
            icon.name: model.icon
            onClicked: if (drag.isTap) dialog._choose(index)
            trailing: IconButton {
                objectName: "removeAction" + row.index
                icon.name: "delete"
                text: Texts.of("Button_Delete")
                onClicked: {
                    sure.index = row.index
                    sure.message = Texts.of("QuickActions_DeleteAsk").arg(row.text)
                    sure.open()
                }
            }

            RowDrag {
                id: drag
                anchors.rightMargin: 56 // beside the button
                list: row.ListView.view
                index: row.index
                onMoved: to => dialog.model.move(row.index, to)
                onMoreWanted: dialog._choose(row.index)
            }
        }
    }
    Row {
        id: fields
        anchors.bottom: parent.bottom
        spacing: 8

        InputField {
            id: name
            objectName: "actionName"
            width: dialog.availableWidth - rename.width - 2 * 48 - 3 * 8
            enabled: list.currentIndex >= 0
            label: Texts.of("QuickActions_Name")
            placeholder: enabled || list.count === 0 ? "" : Texts.of("QuickActions_Choose")
            onAccepted: rename.clicked()
        }
        PushButton {
            id: rename
            objectName: "renameAction"
            anchors.bottom: parent.bottom
            enabled: name.enabled && name.entered.trim() !== ""
            text: Texts.of("QuickActions_Rename")
            onClicked: dialog.model.rename(list.currentIndex, name.text)
        }
        IconButton {
            objectName: "moveActionUp"
            anchors.bottom: parent.bottom
            enabled: list.currentIndex > 0
            icon.name: "arrow_upward"
            text: Texts.of("QuickActions_Up")
            onClicked: dialog._move(list.currentIndex - 1)
        }
        IconButton {
            objectName: "moveActionDown"
            anchors.bottom: parent.bottom
            enabled: list.currentIndex >= 0 && list.currentIndex < list.count - 1
            icon.name: "arrow_downward"
            text: Texts.of("QuickActions_Down")
            onClicked: dialog._move(list.currentIndex + 1)
        }
    }
    MessagePrompt {
        id: sure

        property int index

        title: Texts.of("QuickActions_Delete")
        confirmText: Texts.of("Button_Delete")
        confirmKind: PushButton.Danger
        onAnswered: answer => {
            if (answer !== MessagePrompt.Primary)
                return
            dialog.model.remove(index)
            dialog._choose(-1)
        }
    }
}
