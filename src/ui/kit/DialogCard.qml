import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// A dialog: title, anything that must stay at the top, a middle that scrolls when the window is small, buttons.
// Return presses the confirming button, or the only one; Escape the cancelling one. It closes itself only when cancelled: what
// confirming does may fail and leave it open. While it fades out it takes nothing.
T.Popup {
    id: dialog

    default property alias content: middle.data
    property alias top: head.data // such as tabs; stays while the middle scrolls
    property alias leftButtons: left.data
    property alias moreButtons: more.data // between left and Cancel, such as Back
    property string title
    property color titleColor: Theme.ink
    property string note // right of the title, such as "1 of 3"
    property alias noteLabel: aside
    property alias error: problem.text // why it was not confirmed; always in sight
    property bool scrolls: true // false: the middle is as high as there is room, for a list that scrolls by itself
    property string cancelText: Texts.of("Button_Cancel") // empty: no such button
    property string confirmText
    property int confirmKind: PushButton.Primary
    property bool confirmEnabled: true
    property bool cancelEnabled: true
    property bool takesEscape: true // false: what was typed goes with the cancelling button only
    property bool takesReturn: true // false: it only ends what is typed in a field

    signal confirmed
    signal cancelled

    property var _before: new Map() // the text of each field, until somebody typed there
    // What was typed and still waits to be confirmed goes with the window. A search does not wait.
    function hasUnsaved() {
        const waits = ([field, text]) => field.canUndo && field.text !== text && !field.parent.clearable && field.Window.window
        return confirmText !== "" && Array.from(_before).some(waits)
    }
    function confirm() { if (confirmText && confirmEnabled) confirmed() }
    function showTop() { view.contentY = -view.topMargin } // of what has come into the middle
    function leave() { dialog.cancel() } // by Escape
    function cancel() {
        if (!cancelEnabled)
            return
        close()
        cancelled()
    }

    parent: T.Overlay.overlay
    x: Math.round((_window.width - width) / 2)
    y: Math.round((_window.clearHeight - height) / 2)
    width: Math.min(480, room.width)
    height: Math.min(implicitHeight, room.height)
    implicitHeight: contentHeight + topPadding + bottomPadding
    padding: 24
    topPadding: _isTight ? 10 : 22
    bottomPadding: _isTight ? 12 : 24
    dim: true
    focus: true
    closePolicy: T.Popup.NoAutoClose
    onAboutToShow: shield.visible = false
    onAboutToHide: shield.visible = true

    // What a dialog may take: the window without a rim of 24, which gives way above an on-screen keyboard.
    readonly property size room: Qt.size(_window.width - 48, _window.clearHeight - (_isTight ? 16 : 48))
    readonly property bool _isTight: _window.clearHeight < 480
    readonly property var _window: parent?.Window.window ?? { width: 848, height: 648, clearHeight: 648 }
    readonly property real space: view.height - 16 // what the middle shows at once
    // How high its middle can be: for a list that scrolls by itself and may be shorter.
    readonly property real middleRoom: room.height - topPadding - bottomPadding - frame._above - frame._below

    background: Rectangle {
        radius: Theme.dialogRadius
        color: Theme.panel
        border.color: Theme.lift
    }
    T.Overlay.modeless: Shade {
        isDialog: true
        Behavior on opacity { NumberAnimation { duration: Theme.dialogFade } }
    }
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.dialogFade } }
    exit: Transition { NumberAnimation { property: "opacity"; from: 1; to: 0; duration: Theme.dialogFade } }

    contentItem: FocusScope {
        id: frame

        readonly property real _above: heading.height + (head.height ? head.height + 12 : 0) + 12
        readonly property real _below: (buttons.visible ? buttons.height + (dialog._isTight ? 12 : 24) : 0) + (problem.visible ? problem.height + 12 : 0)

        implicitHeight: _above + view.contentHeight + _below
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: dialog.title
        Keys.onEscapePressed: if (dialog.takesEscape) dialog.leave()
        Keys.onReturnPressed: event => { if (!event.isAutoRepeat) _return() }
        Keys.onEnterPressed: event => { if (!event.isAutoRepeat) _return() }
        Keys.onPressed: event => { // the middle may hold nothing that the Tab key reaches
            const pages = event.key === Qt.Key_PageDown ? 1 : event.key === Qt.Key_PageUp ? -1 : 0
            event.accepted = pages !== 0 && view.interactive
            if (event.accepted)
                view.contentY = Math.max(-view.topMargin, Math.min(view.contentHeight - view.height, view.contentY + pages * (view.height - 60)))
        }

        // Where there is nothing to confirm it closes, unless it ends what was typed in a field.
        function _return() {
            if (!dialog.takesReturn)
                return
            if (dialog.confirmText)
                dialog.confirm()
            else if (dialog.cancelText && dialog.takesEscape && !(Window.activeFocusItem instanceof TextInput))
                dialog.cancel()
        }

        MouseArea { // while the dialog fades out
            id: shield
            z: 1
            anchors.fill: parent
            anchors.margins: -dialog.padding
            visible: false
        }
        TextLabel {
            id: heading
            width: parent.width - aside.width - 16
            text: dialog.title
            color: dialog.titleColor
            size: Theme.titleSize
            strong: true
        }
        TextLabel {
            id: aside
            anchors.right: parent.right
            anchors.verticalCenter: heading.verticalCenter
            width: Math.min(implicitWidth, Math.max(parent.width - heading.implicitWidth - 16, parent.width / 3))
            text: dialog.note
            size: Theme.noteSize
            color: Theme.ink2
        }
        Item {
            id: head
            y: heading.height + 12
            width: parent.width
            height: childrenRect.height
        }
        Flickable {
            id: view
            // Room for focus rings at the rim and for the scroll bar.
            x: -8
            y: parent._above - 8
            width: parent.width + 26
            height: parent.height - parent._above - parent._below + 16
            leftMargin: 8
            topMargin: 8
            contentWidth: middle.width
            contentHeight: middle.height
            interactive: contentHeight > height - 16
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            T.ScrollBar.vertical: SlimScrollBar {}

            // What got the keyboard scrolls into sight, with its label.
            readonly property Item focused: Window.activeFocusItem
            onFocusedChanged: {
                if (focused?.canUndo === false)
                    dialog._before.set(focused, focused.text)
                _show()
            }
            onHeightChanged: Qt.callLater(_show)
            Connections { // what has just been made gets its place and height a moment later
                target: view.focused
                function onYChanged() { Qt.callLater(view._show) }
                function onHeightChanged() { Qt.callLater(view._show) }
            }
            function _show() {
                let above = focused
                while (above && above !== middle)
                    above = above.parent
                if (!above || !interactive || !focused.visible) // it may have gone with its tab
                    return
                const y = focused.mapToItem(middle, 0, 0).y
                const top = Math.max(-topMargin, y - 32) // never out of sight
                contentY = Math.max(Math.min(y + focused.height + 8 - height, top), Math.min(contentY, top))
            }

            Item {
                id: middle
                width: view.width - 26
                height: dialog.scrolls ? childrenRect.height : view.height - 16
            }
        }
        TextLabel {
            id: problem
            objectName: "dialogError"
            anchors.bottom: buttons.top
            anchors.bottomMargin: 16
            width: parent.width
            visible: text !== ""
            color: Theme.err
            wrapMode: Text.Wrap
        }
        Item {
            id: buttons
            anchors.bottom: parent.bottom
            width: parent.width
            height: left.width + right.width > width + 8 ? 108 : 48 // the left ones stand above the others where both don't fit
            visible: dialog.confirmText || dialog.cancelText || left.children.length > 0 || more.children.length > 0

            Row { id: left; x: -20; spacing: 12 } // quiet buttons: their icon is in line with the rest
            Row {
                id: right
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                spacing: 12

                Row { id: more; spacing: 12 }
                PushButton {
                    id: cancel
                    objectName: "cancel"
                    visible: text !== ""
                    enabled: dialog.cancelEnabled
                    text: dialog.cancelText
                    onClicked: dialog.cancel()
                }
                PushButton {
                    id: confirm
                    objectName: "confirm"
                    visible: text !== ""
                    width: Math.max(104, implicitWidth + 20)
                    kind: dialog.confirmKind
                    enabled: dialog.confirmEnabled
                    text: dialog.confirmText
                    onClicked: dialog.confirm()
                    onDoubleClicked: {} // the second of two hasty taps would count for the step after this one
                }
            }
        }
    }
}
