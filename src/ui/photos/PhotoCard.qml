import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The selected photo, large, with what can be said of it. With several selected, what they have in common.
Card {
    id: card

    required property PhotoProperties properties
    readonly property bool _isOne: properties.count === 1

    Shield {}
    Binding {
        target: card.properties
        property: "isComposing"
        value: name.input.inputMethodComposing || notes.input.inputMethodComposing
    }
    Flickable {
        id: view

        readonly property int rest: Math.max(224, Math.min(height - 200, 264)) // for all but the photo

        anchors { fill: parent; topMargin: 16; bottomMargin: 16; leftMargin: 16 }
        contentHeight: Math.max(height, 200 + rest)
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        T.ScrollBar.vertical: SlimScrollBar {}
        onHeightChanged: Qt.callLater(_show)

        function _show() { // what is typed in stays above an on-screen keyboard
            const field = name.activeFocus ? name : notes.activeFocus ? notes : null
            if (field)
                contentY = Math.max(0, Math.min(field.y, contentHeight - height))
        }

        Item {
            id: content
            width: view.width - 16
            height: view.contentHeight

            PagePicture {
                id: photo
                objectName: "photoShown"
                width: parent.width
                height: Math.min(parent.height - view.rest, width * 3 / 4)
                image: card.properties.image
                markUps: card.properties.markUps
                radius: 6
            }
            Rectangle {
                anchors.fill: photo
                visible: !card._isOne || card.properties.isMissing
                radius: Theme.tileRadius
                color: Theme.alt

                Column {
                    anchors.centerIn: parent
                    spacing: 8

                    Icon {
                        anchors.horizontalCenter: parent.horizontalCenter
                        name: card._isOne ? "cloud_download" : "photo_library"
                        size: 48
                        color: Theme.ink2
                    }
                    TextLabel {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: card._isOne ? Texts.of("Photos_Missing") : card.properties.count ? Texts.of("Photos_Selected").arg(card.properties.count) : Texts.of("Photos_NoneSelected")
                        color: Theme.ink2
                    }
                }
            }
            Row {
                y: photo.height + 6
                height: 22
                spacing: 20

                Repeater {
                    model: card.properties.facts
                    TextLabel {
                        required property string modelData
                        height: 22
                        text: modelData
                        size: Theme.noteSize
                        color: Theme.ink2
                    }
                }
            }
            InputField {
                id: name
                objectName: "photoName"
                y: photo.height + 40
                width: (parent.width - 16) / 2
                label: Texts.of("Photos_Name")
                text: card.properties.name
                placeholder: card.properties.areNamesMixed ? Texts.of("PhotoPropertiesMultipleValues") : ""
                enabled: card.properties.count > 0
                onEdited: card.properties.name = text
                onEditingFinished: card.properties.save()
            }
            PhotoPageField {
                x: name.width + 16
                y: name.y
                width: name.width
                model: card.properties.page
                enabled: card.properties.count > 0
            }
            InputArea {
                id: notes
                objectName: "photoNotes"
                y: name.y + name.height + 12
                width: parent.width
                height: parent.height - y
                label: Texts.of("Photos_Notes")
                text: card.properties.notes
                placeholder: card.properties.areNotesMixed ? Texts.of("PhotoPropertiesMultipleNotes") : ""
                enabled: card.properties.count > 0
                onEdited: card.properties.notes = text
                onEditingFinished: card.properties.save()
            }
        }
    }
}
