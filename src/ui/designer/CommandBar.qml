import QtQuick
import Vardel.Ui

// The running command: what it is, what to do next, its inputs, and the ways to end it.
Card {
    id: bar

    required property CommandBarModel command
    required property bool low
    property alias fields: own.data // of the page, behind the inputs of the command
    property alias buttons: ownButtons.data // of the page, at the end
    property bool isBelow: false // at the lower end of the page
    property rect hintArea: Qt.rect(x, y + height + 4, width, 0) // for a hint that has no room here; empty: it stays away
    readonly property real longHint: strip.visible ? strip.width : 0 // how much of that it takes
    readonly property bool _inputsRight: side.value !== 0
    readonly property bool _narrow: width < 1360
    readonly property real _room: ends.x - 8 // left of it
    readonly property real _words: (inputs.width > 0 ? fields.x : _room) - 76 // the width of name and hint
    readonly property bool _tight: 224 + inputs.width > _room // the name gives way to the inputs, then they scroll
    readonly property real _behindHint: 92 + Math.ceil(Math.max(nameSize.advanceWidth, longestSize.advanceWidth))
    readonly property real _inputsAt: { // behind name and hint, where all find room side by side
        const usual = _narrow ? 224 : 324
        return _behindHint + inputs.width > _room ? usual : Math.max(usual, _behindHint)
    }
    // In one place for as long as the command runs
    readonly property bool _hintBelow: _tight || Math.max(hintSize.advanceWidth, longestSize.advanceWidth) > hint.width

    visible: opacity > 0
    opacity: command.isRunning ? 1 : 0
    implicitHeight: low ? 64 : 72
    Behavior on opacity { NumberAnimation { duration: Theme.barFade } }

    Setting { id: side; group: "Designer"; key: "uxCommandBarJustification" }
    TextMetrics {
        id: nameSize
        font { family: "Open Sans"; pixelSize: Theme.nameSize; weight: Font.DemiBold }
        text: bar.command.name
    }
    TextMetrics {
        id: hintSize
        font: hint.font
        text: bar.command.hint
    }
    TextMetrics {
        id: longestSize
        font: hint.font
        text: bar.command.longestHint
    }
    Shield {}

    Item {
        anchors.fill: parent
        anchors.margins: bar.low ? 4 : 8

        Rectangle {
            width: 56
            height: 56
            radius: Theme.fieldRadius
            color: Theme.soft

            Icon {
                anchors.centerIn: parent
                name: bar.command.icon
                size: 28
                color: Theme.accentInk
            }
        }
        TextLabel {
            objectName: "commandName"
            x: 68
            y: bar._hintBelow ? 16 : 4
            width: bar._words
            visible: !bar._tight
            text: bar.command.name
            size: Theme.nameSize
            strong: true
        }
        TextLabel {
            id: hint
            objectName: "commandHint"
            x: 68
            y: 31
            width: bar._words
            visible: !bar._hintBelow
            text: bar.command.hint
            size: Theme.noteSize
            color: Theme.ink2
        }
        Flickable {
            id: fields
            x: bar._tight ? 64 : bar._inputsRight ? bar._room - inputs.width : bar._inputsAt
            y: -4 // room for focus rings
            width: bar._room - x
            height: 64
            contentWidth: inputs.width
            interactive: contentWidth > width
            boundsBehavior: Flickable.StopAtBounds
            clip: interactive

            Row {
                id: inputs
                y: 4
                spacing: 8

                Repeater {
                    model: bar.command.inputs
                    CommandInputField {
                        required property var modelData
                        input: modelData
                        open: keypad.item?.visible === true && keypad.item.input === input
                        onKeypadWanted: below => keypad.edit(input, below)
                        onTextWanted: Dialogs.open(input.kind === "sequence" ? "LabelSequenceDialog" : "CommandTextDialog", {input: input}, input)
                    }
                }
                Row {
                    id: own
                    spacing: 8
                }
            }
        }
        Row {
            id: ends
            anchors.right: parent.right
            spacing: 8

            TextLabel {
                objectName: "commandStep"
                height: 56
                rightPadding: 10
                visible: !bar._narrow && text !== ""
                text: bar.command.steps
                size: Theme.noteSize
                color: Theme.ink2
            }
            Row {
                id: ownButtons
                spacing: 8
            }
            PushButton {
                objectName: "commandDone"
                height: 56
                visible: bar.command.canBeDone
                kind: PushButton.Primary
                text: Texts.of("Command_Done")
                icon.name: "check"
                onClicked: bar.command.done()
            }
            PushButton {
                readonly property bool _isDone: text === Texts.of("Command_Done")

                objectName: "commandCancel"
                height: 56
                visible: text
                kind: _isDone ? PushButton.Primary : PushButton.Normal
                text: bar.command.end
                icon.name: _isDone ? "check" : ""
                onClicked: bar.command.cancel()
            }
        }
    }
    Card {
        id: strip
        x: bar.hintArea.x - bar.x
        y: (bar.isBelow ? bar.hintArea.y + bar.hintArea.height - height : bar.hintArea.y) - bar.y
        width: below.width + 24
        height: 32
        visible: bar._hintBelow && bar.hintArea.width > 0
        radius: Theme.fieldRadius

        TextLabel {
            id: below
            x: 12
            height: 32
            text: (bar._tight ? bar.command.name + ": " : "") + bar.command.hint
            size: Theme.noteSize
            color: Theme.ink2
        }
    }
    Loader { // once the page is there
        id: keypad

        function edit(input, field) {
            asynchronous = false // it is wanted at once
            item.edit(input, field)
        }
        asynchronous: true
        sourceComponent: CommandKeypad { within: bar; free: bar.hintArea }
    }
    Connections {
        target: bar.command
        function onInputsChanged() { keypad.item?.close() }
    }
}
