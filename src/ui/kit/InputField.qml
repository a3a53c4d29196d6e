import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// One line of text: label above, icon in front, the reason below when it is wrong.
LabelledField {
    id: field

    property alias text: input.text
    readonly property string entered: password ? text : input.displayText // with the word that is still being composed
    property string value // of an owner who takes each letter over: bind it in place of the text, and hand back what was entered
    property alias placeholder: input.placeholderText
    property alias readOnly: input.readOnly
    property alias validator: input.validator
    property alias maximumLength: input.maximumLength
    property alias inputMethodHints: input.inputMethodHints
    property alias input: input
    property string icon
    property bool password: false
    property bool isFirst: false // its dialog opens with it; a finger brings the on-screen keyboard with a tap
    property bool clearable: false // a button and Escape empty it
    readonly property bool _canClear: clearable && entered !== ""

    signal accepted
    signal edited
    signal editingFinished

    function selectAll() { input.selectAll() }
    function clear() {
        input.clear()
        edited()
    }

    onValueChanged: if (value !== entered) text = value
    Component.onCompleted: if (isFirst) focus = Theme.hasMouse

    field: T.TextField {
        id: input

        parent: field
        focus: true
        readonly property color _ink: enabled ? Theme.ink : Theme.off
        // One that nobody edits ends in an ellipsis where it is too long.
        readonly property bool _isCut: !activeFocus && !field.password && contentWidth > width - leftPadding - rightPadding

        implicitHeight: 48
        leftPadding: field.icon ? 44 : 12
        rightPadding: field._canClear ? 48 : 12
        verticalAlignment: TextInput.AlignVCenter
        color: _isCut ? "transparent" : _ink
        placeholderTextColor: enabled ? Theme.ink2 : Theme.off
        selectionColor: Theme.fill
        selectedTextColor: Theme.inkFill
        selectByMouse: true
        font.family: "Open Sans"
        font.pixelSize: Theme.bodySize
        echoMode: field.password ? TextInput.Password : TextInput.Normal
        passwordCharacter: "\u2022"
        inputMethodHints: field.password ? Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase : Qt.ImhNone
        Accessible.name: field.label || placeholderText
        onAccepted: field.accepted()
        property bool _isMended // by the lines below, which count as edits, too
        onTextEdited: {
            if (_isMended)
                return
            // Pasted line breaks would stay unseen.
            const line = text.replace(/^[\t-\r]+|[\t-\r]+$/g, "").replace(/[\t-\r]+/g, " ")
            if (line !== text) {
                _isMended = true
                remove(0, length)
                insert(0, line)
                _isMended = false
            }
            field.edited()
        }
        onEditingFinished: field.editingFinished()
        // A long text shows its beginning until one writes on at its end.
        onTextChanged: if (!activeFocus) cursorPosition = 0
        onActiveFocusChanged: {
            if (!activeFocus)
                cursorPosition = 0
            else if (focusReason !== Qt.MouseFocusReason && !selectedText)
                cursorPosition = length
        }
        Keys.onEscapePressed: event => {
            event.accepted = field._canClear
            if (field._canClear)
                field.clear()
        }

        background: FieldFrame {
            open: input.activeFocus
            wrong: field.error !== ""
        }
        cursorDelegate: Rectangle {
            width: 2
            color: Theme.accent
            visible: input.cursorVisible
        }

        TextLabel {
            anchors.fill: parent
            anchors.leftMargin: input.leftPadding
            anchors.rightMargin: input.rightPadding
            visible: input._isCut || (!input.length && !input.preeditText)
            text: input._isCut ? input.text : input.placeholderText
            color: input._isCut ? input._ink : input.placeholderTextColor
        }
        Loader {
            x: 12
            anchors.verticalCenter: parent.verticalCenter
            active: field.icon !== ""
            sourceComponent: Icon {
                name: field.icon
                size: 22
                color: field.enabled ? Theme.ink2 : Theme.off
            }
        }
        Loader {
            anchors.right: parent.right
            active: field.clearable
            visible: field._canClear
            sourceComponent: IconButton {
                objectName: field.objectName + "Clear"
                icon.name: "close"
                icon.width: 20
                text: Texts.of("Kit_Clear")
                onClicked: {
                    if (activeFocus)
                        input.forceActiveFocus()
                    field.clear()
                }
            }
        }
    }
}
