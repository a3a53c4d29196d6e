import QtQuick
import Vardel.Ui

// Digits, and steps beside them: fractions of an inch for lengths, degrees for angles. Also takes the keyboard.
FocusScope {
    id: pad

    required property KeypadModel keypad
    property string caption
    property bool canStar: false
    property bool isStarred: false
    readonly property var _steps: keypad.kind === KeypadModel.Length ? ["1/2", "1/4", "1/8", "1/16", "1/32"]
                                : keypad.kind === KeypadModel.Angle ? ["0.5", "1", "15", "90"] : []

    // One also types 25-1/2 and 8 ft, and some number blocks have no point.
    readonly property var _meant: ({ "-": " ", "f": "'", "F": "'", ",": "." })

    signal entered
    signal starred

    implicitWidth: 414
    implicitHeight: keys.y + keys.height
    focus: true

    function _step(text) {
        const parts = text.split("/")
        keypad.step(parts[0] / (parts[1] ?? 1))
    }
    function type(event) {
        const key = event.key === Qt.Key_Dead_Acute ? "'" : _meant[event.text] ?? event.text // ' on some keyboards
        if (event.key === Qt.Key_Backspace || event.key === Qt.Key_Delete)
            keypad.erase()
        else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
            entered()
        else if (/^[0-9. /']$/.test(key))
            keypad.press(key)
        else
            event.accepted = false
    }
    Keys.onPressed: event => type(event)

    TextLabel {
        width: parent.width - 100
        text: pad.caption
        size: Theme.noteSize
        color: Theme.ink2
    }
    TextLabel {
        id: shown
        objectName: "keypadText"
        y: 19
        width: Math.min(implicitWidth, 300)
        text: pad.keypad.text
        size: Theme.displaySize
        strong: true
    }
    TextLabel {
        x: shown.width + 18
        anchors.baseline: shown.baseline
        text: pad.keypad.unitText
        size: 22
        color: Theme.ink2
    }
    TextLabel {
        anchors.right: star.visible ? star.left : parent.right
        anchors.rightMargin: star.visible ? 16 : 0
        anchors.baseline: shown.baseline
        visible: pad.keypad.isInInches && pad.keypad.typedText !== pad.keypad.text && shown.width < 180
        text: pad.keypad.typedText + " " + pad.keypad.unitText
        color: Theme.ink2
    }
    KeyButton {
        id: star
        objectName: "keypadStar"
        anchors.right: parent.right
        width: 99
        height: 56
        visible: pad.canStar
        kind: KeyButton.Quiet
        icon.name: pad.isStarred ? "star" : "star_border"
        Accessible.name: Texts.of("Keypad_Star")
        onClicked: pad.starred()
    }
    Row {
        id: steps
        y: 72
        visible: pad._steps.length > 0
        spacing: 6

        KeyButton {
            width: (414 + 6) / (pad._steps.length + 1) - 6
            height: 56
            kind: KeyButton.Quiet
            enabled: pad.keypad.kind !== KeypadModel.Length || pad.keypad.isInInches
            text: "+ / −"
            fontSize: Theme.bodySize
            onTyped: pad.keypad.isSubtracting = !pad.keypad.isSubtracting
        }
        Repeater {
            model: pad._steps
            KeyButton {
                required property string modelData

                objectName: "step" + modelData
                width: (414 + 6) / (pad._steps.length + 1) - 6
                height: 56
                enabled: pad.keypad.kind !== KeypadModel.Length || pad.keypad.isInInches
                text: (pad.keypad.isSubtracting ? "−" : "+") + modelData
                fontSize: Theme.bodySize
                onTyped: pad._step(modelData)
            }
        }
    }
    Item {
        id: keys
        y: steps.visible ? 140 : 72
        width: 414
        height: 4 * 68 - 6

        Repeater {
            model: ["7", "8", "9", "4", "5", "6", "1", "2", "3", "0", "."]
            KeyButton {
                required property int index
                required property string modelData

                objectName: "key" + modelData
                x: index % 3 * 105
                y: Math.floor(index / 3) * 68
                width: 99
                enabled: modelData !== "." || pad.keypad.decimals !== 0
                text: modelData
                onTyped: pad.keypad.press(modelData)
            }
        }
        KeyButton {
            objectName: "keyErase"
            x: 210
            y: 204
            width: 99
            kind: KeyButton.Quiet
            icon.name: "backspace"
            onTyped: pad.keypad.erase()
        }
        KeyButton {
            objectName: "keyClear"
            x: 315
            width: 99
            kind: KeyButton.Quiet
            text: Texts.of("Keypad_Clear")
            onTyped: pad.keypad.clear()
        }
        KeyButton {
            objectName: "keyEnter"
            x: 315
            y: 68
            width: 99
            height: 198
            kind: KeyButton.Enter
            icon.name: "keyboard_return"
            text: Texts.of("Keypad_Enter")
            onClicked: pad.entered()
        }
    }
}
