import QtQuick
import QtQuick.Templates as T

// Several lines of text; what does not fit scrolls.
LabelledField {
    id: field

    property alias text: input.text
    readonly property string entered: text.slice(0, input.cursorPosition) + input.preeditText + text.slice(input.cursorPosition) // with the word that is still being composed
    property alias placeholder: input.placeholderText
    property alias readOnly: input.readOnly
    property alias input: input

    signal edited
    signal editingFinished

    field: Flickable {
        id: view

        parent: field
        implicitHeight: 88
        contentHeight: input.height
        interactive: contentHeight > height
        boundsBehavior: Flickable.DragOverBounds // else the text takes a finger that drags on at its end
        boundsMovement: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: SlimScrollBar {}

        FieldFrame {
            parent: view
            z: -1
            anchors.fill: parent
            open: input.activeFocus
            wrong: field.error !== ""
        }
        T.TextArea {
            id: input

            width: view.width
            height: Math.max(view.height, contentHeight + topPadding + bottomPadding)
            focus: true
            padding: 12
            wrapMode: TextEdit.Wrap
            textFormat: TextEdit.PlainText
            color: enabled ? Theme.ink : Theme.off
            selectionColor: Theme.fill
            selectedTextColor: Theme.inkFill
            selectByMouse: Theme.hasMouse // a finger scrolls
            font.family: "Open Sans"
            font.pixelSize: Theme.bodySize
            Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
            Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
            Accessible.name: field.label || placeholderText
            onTextChanged: if (activeFocus) field.edited()
            onEditingFinished: field.editingFinished()
            onCursorRectangleChanged: {
                if (cursorRectangle.top - 12 < view.contentY)
                    view.contentY = Math.max(0, cursorRectangle.top - 12)
                else if (cursorRectangle.bottom + 12 > view.contentY + view.height)
                    view.contentY = cursorRectangle.bottom + 12 - view.height
            }

            cursorDelegate: Rectangle {
                width: 2
                color: Theme.accent
                visible: input.cursorVisible
            }
            TextLabel {
                x: 12
                y: 12
                width: parent.width - 24
                visible: !input.length && !input.preeditText
                text: input.placeholderText
                color: input.enabled ? Theme.ink2 : Theme.off
            }
        }
    }
}
