import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The open folder with its folders and drop-ins, and the way up.
Item {
    id: view

    required property DropInList model
    property bool editable: false // drop-ins have a star and a menu

    signal starred(int row, point at)
    signal menuWanted(string itemId, string name, Item button)

    IconButton {
        id: up
        objectName: "dropInsUp"
        visible: view.model.folder !== ""
        icon.name: "arrow_upward"
        text: Texts.of("DropInPalette_Up")
        onClicked: view.model.goUp()
    }
    TextLabel {
        id: place
        objectName: "dropInFolder"
        x: up.visible ? 52 : 8
        width: Math.min(implicitWidth, view.width - 52 - x)
        height: 48
        text: view.model.searchText ? Texts.of("DropInPalette_Found") : view.model.folder || Texts.of("DropInPalette_Folders")
        strong: true
    }
    TextLabel {
        x: place.x + place.width + 10
        height: 48
        text: view.model.count
        size: Theme.fieldSize
        color: Theme.ink2
    }
    TextLabel {
        x: 8
        y: 52
        width: parent.width - 16
        visible: view.model.count === 0 && !view.model.isReading
        text: Texts.of(view.model.searchText ? "DropInPalette_NothingFound" : "DropInPalette_EmptyFolder")
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        color: Theme.ink2
    }
    ListView {
        id: list
        objectName: "dropIns"
        y: 52
        width: parent.width
        height: parent.height - y
        model: view.model
        clip: interactive
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: true
        highlightMoveDuration: 0
        T.ScrollBar.vertical: SlimScrollBar {}

        onHeightChanged: Qt.callLater(_showChosen) // while the dialog opens
        function _showChosen() {
            const chosen = view.model.firstChosen()
            if (chosen >= 0)
                positionViewAtIndex(chosen, ListView.Contain)
        }
        // What is listed anew stays where it was scrolled to.
        property string _listed
        property real _place: 0
        Connections {
            target: view.model
            function onModelAboutToBeReset() {
                const now = view.model.folder + "/" + view.model.searchText
                list._place = now === list._listed ? list.contentY : 0
                list._listed = now
            }
            function onModelReset() {
                if (list.activeFocus) // the keys go on in what is listed now
                    list.currentIndex = Math.max(0, view.model.firstChosen())
                if (list._place > 0)
                    Qt.callLater(list._return)
            }
        }
        function _return() {
            forceLayout()
            contentY = Math.max(0, Math.min(_place, contentHeight - height))
        }

        delegate: ListRow {
            id: row

            required property int index
            required property var model

            objectName: "dropIn" + index
            width: list.width
            text: model.name
            note: model.note
            strong: false
            takesReturn: !model.isChosen // else it confirms
            chosen: model.isChosen
            ticked: false
            onClicked: activeFocus ? view.model.activate(index) : view.model.tap(index, mapToItem(list, pressX, pressY))
            onActiveFocusChanged: if (activeFocus) list.currentIndex = index // the arrows go on from here

            leading: [
                Icon {
                    visible: row.model.isFolder || !view.editable
                    name: !row.model.isFolder ? "dropin" : row.model.isFavorite ? "star" : "folder"
                    color: Theme.ink2
                },
                IconButton {
                    objectName: "star" + row.index
                    visible: !row.model.isFolder && view.editable
                    icon.name: row.model.isFavorite ? "star" : "star_border"
                    icon.color: row.model.isFavorite ? Theme.accent : Theme.ink2
                    text: Texts.of("DropInPalette_Favorite")
                    onClicked: view.starred(row.index, mapToItem(list, pressX, pressY))
                }
            ]
            trailing: IconButton {
                objectName: "dropInMenu" + row.index
                visible: !row.model.isFolder && view.editable
                icon.name: "more_vert"
                text: Texts.of("DropInPalette_More")
                onClicked: view.menuWanted(row.model.itemId, row.model.name, this)
            }
        }
    }
}
