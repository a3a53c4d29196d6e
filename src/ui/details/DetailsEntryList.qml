import QtQuick
import Vardel.Ui

// Any number of forms of one sort. A folded one tells in a line what is in it.
Column {
    id: list

    required property DetailsEntries model
    property bool isLeaving: false // with its dialog, which fades
    property bool _isLive: false // the first forms come with the list, the others follow between frames

    spacing: 16
    Component.onCompleted: _isLive = true

    // What all goes at once takes longer than a frame: the forms out of sight go before, one by one.
    Timer {
        property int next: 0

        interval: 1
        repeat: true
        running: list.isLeaving && next < repeater.count
        onTriggered: repeater.itemAt(next++).leave()
    }
    TextLabel {
        objectName: "noEntries"
        width: parent.width
        height: 200
        visible: repeater.count === 0
        horizontalAlignment: Text.AlignHCenter
        text: Texts.of("Details_None").arg(list.model.name)
        color: Theme.ink2
    }
    Repeater {
        id: repeater
        model: list.model

        Card {
            id: entry

            required property int index
            required property DetailsForm form
            property bool isFolded: false
            property bool _isNew: false // comes into sight, as all that takes the keyboard does

            objectName: "entry" + index
            width: list.width
            height: isFolded ? 64 : head.height + fields.height + 24
            floating: false
            Component.onCompleted: _isNew = list._isLive

            function leave() {
                const top = mapToItem(null, 0, 0).y
                if (visible && top < Window.height && top + height > 0)
                    return
                height = height // the others stay in place
                fields.active = false
            }
            Item {
                id: head
                width: parent.width
                height: 64

                FoldButton {
                    id: fold
                    objectName: "fold" + entry.index
                    x: 8
                    y: 8
                    checked: true
                    onToggled: {
                        line.text = entry.form.line()
                        entry.isFolded = !checked
                    }
                }
                TextLabel {
                    id: name
                    x: 64
                    height: parent.height
                    text: list.model.name
                    strong: true
                }
                TextLabel {
                    id: line
                    objectName: "line" + entry.index
                    x: name.x + name.width + 12
                    width: remove.x - x - 8
                    height: parent.height
                    visible: entry.isFolded
                    color: Theme.ink2
                }
                IconButton {
                    id: remove
                    objectName: "remove" + entry.index
                    anchors.right: parent.right
                    anchors.rightMargin: 8
                    y: 8
                    icon.name: "delete"
                    text: Texts.of("Details_Delete").arg(list.model.name.toLowerCase())
                    onClicked: question.item ? question.item.openBelow(remove) : question.active = true

                    Loader {
                        id: question
                        active: false
                        onLoaded: item.openBelow(remove)
                        sourceComponent: DetailsQuestion {
                            title: Texts.of("Details_Delete").arg(list.model.name.toLowerCase())
                            message: Texts.of("Details_DeleteHelp")
                            confirmText: Texts.of("Button_Delete")
                            confirmKind: PushButton.Danger
                            onConfirmed: list.model.remove(entry.index)
                        }
                    }
                }
            }
            Loader {
                id: fields
                objectName: "fields" + entry.index
                x: 16
                y: head.height
                width: parent.width - 32
                visible: !entry.isFolded && status === Loader.Ready
                active: list._isLive || entry.index < 2
                asynchronous: list._isLive
                // Of several that are added at once, the last one is made first.
                onLoaded: if (entry._isNew && entry.index === repeater.count - 1) Qt.callLater(entry.forceActiveFocus)
                sourceComponent: DetailsFlow {
                    width: fields.width
                    fields: entry.form.fieldsOf("")
                }
            }
        }
    }
}
