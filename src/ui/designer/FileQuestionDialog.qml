import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Asks for files, for a folder, or where a new file goes.
DialogCard {
    id: dialog

    required property FileQuestion model
    readonly property bool _isNew: model.kind === FileQuestion.SaveFile
    readonly property bool _opens: model.kind === FileQuestion.OpenFile || model.kind === FileQuestion.OpenFiles

    title: Texts.of(_isNew ? "Files_Save" : model.kind === FileQuestion.Folder ? "Files_Folder"
                    : model.kind === FileQuestion.OpenFiles ? "Files_OpenSeveral" : "Files_Open")
    note: model.fileKinds
    width: Math.min(760, room.width)
    height: Math.min(620, room.height)
    scrolls: false
    confirmText: Texts.of(_opens ? "Button_Open" : "Button_Save")
    confirmEnabled: model.canConfirm
    onConfirmed: model.confirm()
    onCancelled: model.choose([])
    leftButtons: SelectAllButton {
        visible: dialog.model.kind === FileQuestion.OpenFiles
        enabled: dialog.model.hasFiles
        clears: dialog.model.canConfirm
        onClicked: dialog.model.toggleAll()
    }
    onAboutToShow: { // not once it has faded in: what is typed meanwhile would be replaced
        if (!_isNew || !Theme.hasMouse)
            return // a finger brings the on-screen keyboard with a tap
        newName.input.forceActiveFocus()
        _selectName()
    }

    property bool _isNameSelected: false
    function _selectName() { // without its ending, ready to be replaced
        if (_isNameSelected)
            return
        _isNameSelected = true
        newName.input.select(0, Math.max(0, newName.text.lastIndexOf(".")))
    }

    Connections {
        target: dialog.model
        function onAnswered() { dialog.close() }
        function onModelReset() { list.currentIndex = list.activeFocus ? 0 : -1 } // another folder
        function onReplaceWanted(names) {
            old.title = Texts.of(names.length === 1 ? "Files_ReplaceTitle" : "Files_ReplaceSeveralTitle")
            old.message = names.length === 1 ? Texts.of("Files_ReplaceText").arg(names[0])
                                             : Texts.of("Files_ReplaceSeveralText").arg(names.join(", "))
            old.open()
        }
    }
    MessagePrompt {
        id: old
        objectName: "replaceFile"
        confirmText: Texts.of("Files_Replace")
        confirmKind: PushButton.Danger
        onAnswered: answer => { if (answer === MessagePrompt.Primary) dialog.model.replace() }
    }

    Item {
        width: parent.width
        height: parent.height

        ListView {
            id: places
            objectName: "filePlaces"
            width: 196
            height: parent.height
            model: dialog.model.places
            clip: interactive
            interactive: contentHeight > height
            boundsBehavior: Flickable.StopAtBounds

            delegate: ListRow {
                required property int index
                required property var modelData

                objectName: "filePlace" + index
                width: places.width
                height: 48
                icon.name: modelData.icon
                text: modelData.name
                strong: false
                chosen: modelData.path === dialog.model.folder
                ticked: false
                onClicked: dialog.model.open(modelData.path)
            }
        }
        Item {
            x: places.width + 20
            width: parent.width - x
            height: parent.height

            IconButton {
                id: up
                objectName: "fileFolderUp"
                x: -4 // icon and name are in line with those of the files
                enabled: dialog.model.folder.length > 1
                icon.name: "arrow_upward"
                text: Texts.of("Files_Up")
                onClicked: dialog.model.goUp()
            }
            TextLabel {
                objectName: "fileFolder"
                x: 42
                width: parent.width - x
                height: 48
                text: dialog.model.folderName
                strong: true
            }
            ListView {
                id: list
                objectName: "files"
                y: 52
                width: parent.width
                height: parent.height - y - (below.height ? below.height + 12 : 0)
                model: dialog.model
                clip: true
                interactive: contentHeight > height
                boundsBehavior: Flickable.StopAtBounds
                reuseItems: true
                activeFocusOnTab: true // one stop: the arrows go from file to file
                keyNavigationEnabled: true
                highlightMoveDuration: 0
                currentIndex: -1
                onActiveFocusChanged: if (activeFocus && currentIndex < 0) currentIndex = 0
                T.ScrollBar.vertical: SlimScrollBar {}

                delegate: ListRow {
                    id: row

                    required property int index
                    required property var model

                    objectName: "file" + index
                    width: list.width - 12
                    height: 48
                    focusPolicy: Qt.NoFocus
                    takesReturn: !model.isPicked // else it confirms
                    icon.name: picture.status === Image.Ready ? "" : model.icon
                    text: model.name
                    strong: false
                    chosen: model.isPicked
                    onClicked: dialog.model.activate(index, mapToItem(list, pressX, pressY))
                    onDoubleClicked: { if (model.isPicked) dialog.confirm() }

                    leading: Image {
                        id: picture
                        objectName: "filePicture"
                        width: 40
                        height: 40
                        visible: status === Image.Ready
                        source: row.model.picture
                        sourceSize: Qt.size(80, 80)
                        fillMode: Image.PreserveAspectFit
                        asynchronous: true
                        cache: false
                    }
                    trailing: TextLabel {
                        anchors.verticalCenter: parent.verticalCenter
                        text: row.model.changed
                        size: Theme.fieldSize
                        color: Theme.ink2
                    }
                }
            }
            TextLabel {
                objectName: "noFiles"
                anchors.fill: list
                horizontalAlignment: Text.AlignHCenter
                text: dialog.model.emptyText
                color: Theme.ink2
                wrapMode: Text.Wrap
            }
            BusyRing {
                id: ring
                anchors.centerIn: list
                running: dialog.model.isReading

                SequentialAnimation on opacity { // most folders are there at once
                    running: ring.running
                    PropertyAction { value: 0 }
                    PauseAnimation { duration: 300 }
                    NumberAnimation { to: 1; duration: Theme.menuFade }
                }
            }
            Column {
                id: below
                anchors.bottom: parent.bottom
                width: parent.width

                InputField {
                    id: newName
                    objectName: "fileName"
                    width: parent.width
                    visible: dialog._isNew
                    label: Texts.of("Files_Name")
                    value: dialog.model.name
                    error: dialog.model.error
                    onEnteredChanged: dialog.model.name = entered

                    Connections {
                        target: newName.input
                        function onReleased() { Qt.callLater(dialog._selectName) } // the first tap
                    }
                }
                TextLabel {
                    objectName: "folderError"
                    width: parent.width
                    visible: !dialog._isNew && text !== ""
                    text: dialog.model.error
                    size: Theme.fieldSize
                    color: Theme.err
                    wrapMode: Text.Wrap
                }
            }
        }
    }
}
