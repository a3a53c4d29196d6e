import QtQuick
import Vardel.Ui

// A photo as large as it fits, drawn on with pen, finger or mouse.
Item {
    id: area

    property alias photo: canvas.photo
    property real clear: height // of on-screen keyboards: a text is typed above them
    readonly property alias canvas: canvas
    property int _down: 0 // pens and fingers

    component Tip: PointHandler {
        required property int pointer

        target: null
        onActiveChanged: {
            area._down += active ? 1 : -1
            if (active)
                canvas.press(pointer, point.position, point.pressure)
        }
    }

    MarkUpCanvas {
        id: canvas
        objectName: "markUpCanvas"
        anchors.horizontalCenter: parent.horizontalCenter
        room: Qt.size(area.width, area.height)

        Binding on y {
            when: area._down === 0 // else the photo would move under the finger that ends a text
            value: canvas.isTyping ? Math.min(0, area.clear - editor.y - editor.height - 16) : 0
            restoreMode: Binding.RestoreNone
        }
        Tip { pointer: MarkUpCanvas.Pen; acceptedPointerTypes: PointerDevice.Pen }
        Tip { pointer: MarkUpCanvas.Eraser; acceptedPointerTypes: PointerDevice.Eraser }
        Tip {
            pointer: MarkUpCanvas.Finger
            acceptedPointerTypes: ~(PointerDevice.Pen | PointerDevice.Eraser)
            onActiveChanged: if (!active) canvas.release(pointer)
            onPointChanged: if (active) canvas.move(pointer, point.position, point.pressure)
            onCanceled: canvas.cancel(pointer)
        }
        HoverHandler { cursorShape: Qt.CrossCursor }
        TextEdit { // only its cursor shows: the canvas paints the text as it will stay
            id: editor
            objectName: "markUpText"
            x: canvas.textPosition.x
            y: canvas.textPosition.y
            width: Math.max(40, implicitWidth)
            visible: canvas.isTyping
            font: canvas.textFont
            color: "transparent"
            selectedTextColor: "transparent"
            selectionColor: Theme.soft
            cursorDelegate: Rectangle { width: 2; color: Theme.accent }
            onVisibleChanged: {
                clear()
                if (visible)
                    forceActiveFocus()
                else
                    focus = false // else it gets the keys back when a menu closes
            }
            onTextChanged: _hand()
            onPreeditTextChanged: _hand()
            onActiveFocusChanged: if (!activeFocus) canvas.finishText()
            Keys.onEscapePressed: area.forceActiveFocus()

            function _hand() { // with the word that is still being composed
                canvas.type(getText(0, cursorPosition) + preeditText + getText(cursorPosition, length))
            }
        }
    }
    Column {
        anchors.centerIn: parent
        visible: canvas.isMissing
        spacing: 8

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "cloud_download"
            size: 48
            color: Theme.ink2
        }
        TextLabel {
            objectName: "photoMissing"
            text: Texts.of("Photos_Missing")
            color: Theme.ink2
        }
    }
}
