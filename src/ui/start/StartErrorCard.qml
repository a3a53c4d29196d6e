import QtQuick
import Vardel.Ui

// What keeps the program from starting, in words, and what can be done about it.
FocusScope {
    id: card

    required property StartPageModel model

    objectName: "startError"
    width: 472
    height: answers.y + answers.height + 32
    focus: visible
    Accessible.role: Accessible.AlertMessage
    Accessible.name: title.text + ". " + message.text

    Rectangle {
        anchors.fill: parent
        radius: Theme.dialogRadius
        color: Theme.panel
        border.color: Theme.lift
    }
    Rectangle {
        x: 32
        y: 32
        width: 48
        height: 48
        radius: Theme.fieldRadius
        color: Theme.errSoft

        Icon {
            anchors.centerIn: parent
            name: card.model.icon
            size: 26
            color: Theme.err
        }
    }
    TextLabel {
        id: title
        x: 96
        y: 40
        width: 344
        text: card.model.title
        size: Theme.titleSize
        strong: true
        wrapMode: Text.Wrap
    }
    TextLabel {
        id: message
        objectName: "errorMessage"
        x: 96
        y: title.y + title.height + 8
        width: 344
        text: card.model.message
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        lineHeightMode: Text.FixedHeight
        lineHeight: 24
    }
    Flow { // in one line if they fit, else in two columns
        id: answers

        readonly property real _room: 408
        readonly property real _line: Array.from(children).reduce((sum, child) => child.wanted ? sum + child.wanted + spacing : sum, -spacing)
        readonly property bool _fits: _line <= _room

        anchors.right: parent.right
        anchors.rightMargin: 32
        y: message.y + message.height + 24
        width: _fits ? Math.ceil(_line) : _room
        spacing: 12

        Repeater {
            model: card.model.answers

            PushButton {
                required property int index
                required property string modelData
                readonly property bool last: index === card.model.answers.length - 1
                readonly property real wanted: Math.max(104, implicitWidth + 20)
                objectName: "answer" + index
                width: answers._fits ? wanted : last && index % 2 === 0 ? answers._room : (answers._room - answers.spacing) / 2
                kind: last ? PushButton.Primary : PushButton.Normal
                focus: last
                text: modelData
                onClicked: card.model.answer(index)
            }
        }
    }
}
