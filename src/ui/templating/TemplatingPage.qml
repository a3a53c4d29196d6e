import QtQuick
import Vardel.Ui

// Where a job is measured and drawn. The canvas fills the area beside the action bar; everything else floats over it.
FocusScope {
    id: root

    property TemplatingPageModel page: TemplatingPageModel {}
    readonly property bool _low: height < 840
    readonly property int _gap: _low ? 4 : 8

    focus: true
    Component.onCompleted: page.open(Shell.jobId)

    // Only keys whose press arrived here count: Escape that closed a menu must not cancel the command as well.
    property var _pressed: new Set()

    Keys.onPressed: event => {
        if (event.isAutoRepeat)
            return
        _pressed.add(event.key)
        if (event.key === Qt.Key_Space)
            page.isPanHeld = true
    }
    Keys.onReleased: event => {
        if (event.isAutoRepeat || !_pressed.delete(event.key))
            return
        if (event.key === Qt.Key_Escape)
            page.cancelCommand()
        else if (event.key === Qt.Key_Space)
            page.isPanHeld = false
    }
    onActiveFocusChanged: if (!activeFocus) {
        _pressed.clear()
        page.isPanHeld = false
    }
    Shortcut { sequences: ["Ctrl+Z"]; onActivated: page.action("undo").trigger() }
    Shortcut { sequences: ["Ctrl+Y", "Ctrl+Shift+Z"]; onActivated: page.action("redo").trigger() }

    DesignerTitleBar {
        id: titleBar
        z: 1
        width: parent.width
        page: root.page
    }
    AppBar {
        id: appBar
        anchors.top: titleBar.bottom
        width: parent.width
        page: root.page
        low: root._low
    }
    Item {
        id: area
        anchors { top: appBar.bottom; bottom: parent.bottom; left: parent.left; right: actionBar.left }

        Rectangle {
            anchors.fill: parent
            color: Theme.canvas
        }
        DrawingSurface {
            objectName: "canvas"
            anchors.fill: parent
            page: root.page
            dark: Theme.dark
            freeArea: Qt.rect(root._gap, tools.y, tools.x - 2 * root._gap, height - tools.y - chips.height - 2 * root._gap)
        }
        CommandBar {
            id: commandBar
            objectName: "commandBar"
            x: root._gap
            y: root._gap
            width: parent.width - 2 * root._gap
            command: root.page.command
            low: root._low
        }
        SubActionBar {
            id: tools
            anchors.right: parent.right
            anchors.rightMargin: root._gap
            y: commandBar.y + commandBar.height + (root._low ? 4 : 12)
            page: root.page
            low: root._low
            room: parent.height - y - root._gap
        }
        MouseArea { anchors.fill: chips } // a tap between chips is none on the drawing
        Row {
            id: chips
            x: 124
            anchors.bottom: parent.bottom
            anchors.bottomMargin: root._gap
            spacing: 8

            EdgeStyleChip { page: root.page }
            PanLock { page: root.page }
        }
        ToastStack {
            anchors.right: tools.left
            anchors.rightMargin: 12
            y: tools.y
            toasts: root.page.toasts
        }
    }
    ActionBar {
        id: actionBar
        anchors { top: appBar.bottom; bottom: parent.bottom; right: parent.right }
        page: root.page
        low: root._low
    }

    ConnectDialog { laser: root.page.laser }
    MessagePrompt {
        id: question
        onAnswered: answer => root.page.answer(answer)
    }
    Connections {
        target: root.page
        function onAsked(title, text, primary, secondary) {
            question.title = title
            question.message = text
            question.confirmText = primary
            question.secondaryText = secondary
            question.cancelText = secondary ? Texts.of("Button_Cancel") : ""
            question.open()
        }
    }
}
