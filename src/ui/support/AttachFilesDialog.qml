import QtQuick
import Vardel.Ui

// Collects files that go along with something, such as a report: chosen, or dragged here.
DialogCard {
    id: dialog

    required property AttachedFiles model

    title: Texts.of("Attach_Title")
    cancelText: Texts.of("Button_Close")

    Connections {
        target: dialog.model
        function onLeftOut(names) { Shell.warned(Texts.of("Attach_OnlyFiles"), names) }
    }
    Column {
        width: parent.width
        spacing: 12

        BaseButton {
            id: zone
            objectName: "attachFiles"
            width: parent.width
            height: 120
            text: Texts.of(drop.containsDrag ? "DragDropAttachFile" : "Attach_Add")
            onClicked: dialog.model.choose()

            background: Rectangle {
                radius: Theme.tileRadius
                color: zone.down ? Theme.press : drop.containsDrag ? Theme.soft : Theme.alt
                border.width: drop.containsDrag ? 2 : 1
                border.color: drop.containsDrag ? Theme.accent : Theme.edge

                FocusRing { shown: zone.ringed; controlRadius: parent.radius }
            }
            contentItem: Column {
                topPadding: 24
                spacing: 8

                Icon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    name: "attach_file"
                    size: 36
                    opacity: drop.containsDrag ? 1 : 0.5
                }
                TextLabel {
                    width: parent.width
                    text: zone.text
                    horizontalAlignment: Text.AlignHCenter
                }
            }
            DropArea {
                id: drop
                objectName: "dropFiles"
                anchors.fill: parent
                keys: ["text/uri-list"]
                onEntered: drag => drag.accept(Qt.CopyAction)
                onDropped: drop => {
                    dialog.model.add(drop.urls)
                    drop.accept(Qt.CopyAction)
                }
            }
        }
        Column {
            width: parent.width

            Repeater {
                model: dialog.model.names

                Item {
                    id: file

                    required property int index
                    required property string modelData

                    width: parent.width
                    height: 48

                    TextLabel {
                        objectName: "attached" + file.index
                        width: parent.width - remove.width - 8
                        height: parent.height
                        text: file.modelData
                        elide: Text.ElideMiddle
                    }
                    IconButton {
                        id: remove
                        objectName: "detach" + file.index
                        anchors.right: parent.right
                        icon.name: "close"
                        text: Texts.of("Attach_Remove").arg(file.modelData)
                        onClicked: dialog.model.remove(file.index)
                    }
                    Rectangle {
                        anchors.bottom: parent.bottom
                        width: parent.width
                        height: 1
                        color: Theme.hair
                    }
                }
            }
        }
    }
}
