import QtQuick
import Vardel.Ui

// The edge styles in use, each with the one that takes its place.
DialogCard {
    id: dialog

    required property StyleReplacements model

    title: Texts.of("ReplaceStyles_Title")
    confirmText: Texts.of("ReplaceStyles_Update")
    width: Math.min(760, room.width)
    onConfirmed: {
        model.accept()
        close()
    }

    top: Item {
        width: dialog.availableWidth
        height: 48

        TextLabel {
            width: scope.x - 16
            height: parent.height
            text: dialog.model.setName
        }
        SegmentTabs {
            id: scope
            anchors.right: parent.right
            model: [Texts.of("ReplaceStyles_Page"), Texts.of("ReplaceStyles_Job")]
            currentIndex: dialog.model.isForThisPage ? 0 : 1
            onChosen: index => dialog.model.isForThisPage = index === 0
        }
    }

    Column {
        width: parent.width

        TextLabel {
            height: 54
            visible: rows.count === 0
            text: Texts.of("ReplaceStyles_None")
            color: Theme.ink2
        }
        Repeater {
            id: rows
            model: dialog.model.used

            Item {
                id: row

                required property var modelData

                width: dialog.availableWidth
                height: 54

                Swatch {
                    anchors.verticalCenter: parent.verticalCenter
                    stored: row.modelData.color
                }
                TextLabel {
                    x: 26
                    width: arrow.x - x - 12
                    height: parent.height
                    text: row.modelData.name
                }
                Icon {
                    id: arrow
                    x: choice.x - 40
                    anchors.verticalCenter: parent.verticalCenter
                    name: "arrow_forward"
                    color: Theme.ink2
                }
                ChoiceField {
                    id: choice
                    objectName: "replace" + row.modelData.id
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    width: 320
                    height: 44
                    model: [{ id: row.modelData.id, name: Texts.of("ReplaceStyles_Keep") }].concat(
                        dialog.model.choices.filter(style => style.id !== row.modelData.id))
                    textRole: "name"
                    valueRole: "id"
                    colorRole: "color"
                    onActivated: dialog.model.replace(row.modelData.id, currentValue)
                }
                Rectangle {
                    anchors.bottom: parent.bottom
                    width: parent.width
                    height: 1
                    color: Theme.line
                }
            }
        }
    }
}
