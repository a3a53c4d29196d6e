import QtQuick
import Vardel.Ui

// What is chosen, as tags that can be taken out; the plus adds more.
LabelledField {
    id: labelled

    property var tags: [] // maps of id, name and perhaps color
    property string marked // the name of one
    property string addText // for who cannot see the plus

    signal adding(Item beside)
    signal removed(var id)
    signal tapped(var tag)

    field: FieldFrame {
        parent: labelled
        implicitHeight: Math.max(48, list.height + 12)

        Flow {
            id: list
            x: 6
            y: 6
            width: parent.width - 60
            spacing: 6

            Repeater {
                model: labelled.tags

                BaseButton {
                    id: tag

                    required property var modelData
                    readonly property bool _isMarked: labelled.marked !== "" && modelData.name.toLowerCase() === labelled.marked.toLowerCase()

                    objectName: labelled.objectName + modelData.id
                    width: Math.min(name.x + name.implicitWidth + 36, list.width)
                    height: 36
                    text: modelData.name
                    onClicked: labelled.tapped(modelData)

                    background: Rectangle {
                        radius: Theme.tagRadius
                        color: tag.down ? Theme.press : tag._isMarked ? Theme.soft : Theme.alt

                        FocusRing { shown: tag.ringed; controlRadius: parent.radius }
                    }
                    contentItem: Item {
                        Swatch {
                            id: swatch
                            x: 8
                            anchors.verticalCenter: parent.verticalCenter
                            visible: tag.modelData.color !== undefined
                            stored: tag.modelData.color ?? "transparent"
                        }
                        TextLabel {
                            id: name
                            x: swatch.visible ? 34 : 10
                            width: parent.width - x - 36
                            height: parent.height
                            text: tag.text
                            size: Theme.noteSize
                            color: !tag.enabled ? Theme.off : tag._isMarked ? Theme.accentInk : Theme.ink
                        }
                        IconButton {
                            anchors.right: parent.right
                            width: 36
                            height: 36
                            icon.name: "close"
                            icon.width: 18
                            text: Texts.of("Details_Remove").arg(tag.text)
                            onClicked: labelled.removed(tag.modelData.id)
                        }
                    }
                }
            }
        }
        IconButton {
            id: plus
            objectName: labelled.objectName + "Add"
            anchors.right: parent.right
            focus: true
            icon.name: "add"
            text: labelled.addText
            onClicked: labelled.adding(plus)
        }
    }
}
