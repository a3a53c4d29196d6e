import QtQuick
import Vardel.Ui

// What all designers have in common: keys, title bar, app bar, tools, command bar, toasts and questions. The canvas and
// what else a designer puts inside fill the area beside the action bar, below everything that floats over it.
FocusScope {
    id: frame

    required property DesignerPageModel page
    property DesignerSurface canvas: null // that the keys zoom
    readonly property alias titleBar: titleBar
    property alias menus: titleBar.actionMenus
    property alias selector: appBar.selector
    property bool hasTools: true // beside the content, whenever a command of a group runs
    property Item sideBar: null // such as a bar of pages, at the left
    property alias commandFields: commandBar.fields // of the page, in the command bar
    property alias commandButtons: commandBar.buttons
    default property alias content: content.data

    readonly property bool low: height < 840
    readonly property int gap: low ? 4 : 8
    // Of the content, that neither command bar nor tools lie over.
    readonly property rect freeArea: {
        const top = _commandBelow ? gap : commandBar.height + gap + (low ? 4 : 12)
        const bottom = _commandBelow ? commandBar.y : area.height
        const beside = hasTools ? tools.width + gap : 0
        const left = toolsLeft ? beside + gap : gap
        return Qt.rect(left, top, area.width - beside - 2 * gap, bottom - top - gap)
    }
    property rect hintArea: freeArea // long hints stand in its left corner beside the command bar
    property rect toastArea: freeArea // toasts come in its upper corner on the side of the tools

    readonly property bool toolsLeft: toolsPlace.value === 0 // else right
    readonly property bool _commandBelow: commandPlace.value !== 2 // else at the top
    Setting { id: toolsPlace; group: "Designer"; key: "uxActionBarLocation" }
    Setting { id: commandPlace; group: "Designer"; key: "uxCommandBarLocation" }

    focus: true
    Accessible.role: Accessible.Pane // else an on-screen keyboard that came for a field before stays over the page
    Component.onCompleted: page.open()

    // Only keys whose press arrived here count: Escape that closed a menu must not cancel the command as well.
    property var _pressed: new Set()

    Keys.onPressed: event => {
        if (event.isAutoRepeat)
            return
        _pressed.add(event.key)
        if (event.key === Qt.Key_Space)
            page.isPanHeld = true
        else if (canvas && event.modifiers & Qt.ControlModifier && event.key === Qt.Key_1)
            canvas.bestFit()
        else if (canvas && event.modifiers & Qt.ControlModifier && event.key >= Qt.Key_2 && event.key <= Qt.Key_5)
            canvas.lookCloser(event.key - Qt.Key_2)
    }
    // From the canvas, Tab leads to the running command first, then on through the page.
    Keys.onTabPressed: event => {
        event.accepted = page.command.isRunning
        if (event.accepted)
            commandBar.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
    }
    Keys.onReleased: event => {
        if (event.isAutoRepeat || !_pressed.delete(event.key))
            return
        if (event.key === Qt.Key_Escape)
            page.cancelCommand()
        else if (event.key === Qt.Key_Space)
            page.isPanHeld = false
        else if (event.key >= Qt.Key_2 && event.key <= Qt.Key_5)
            canvas?.endLook()
    }
    onActiveFocusChanged: if (!activeFocus) {
        _pressed.clear()
        page.isPanHeld = false
        canvas?.endLook()
    }
    readonly property bool _hasKeys: !Window.window?.isCovered
    Shortcut { enabled: frame._hasKeys; sequences: ["Ctrl+Z"]; onActivated: frame.page.action("undo")?.trigger() }
    Shortcut { enabled: frame._hasKeys; sequences: ["Ctrl+Y", "Ctrl+Shift+Z"]; onActivated: frame.page.action("redo")?.trigger() }

    DesignerTitleBar {
        id: titleBar
        z: 1
        width: parent.width
        page: frame.page
    }
    AppBar {
        id: appBar
        anchors.top: titleBar.bottom
        width: parent.width
        page: frame.page
        low: frame.low
    }
    Item {
        id: area
        anchors { top: appBar.bottom; bottom: parent.bottom }
        x: side.x + side.width
        width: parent.width - actionBar.width - side.width

        Rectangle {
            anchors.fill: parent
            color: Theme.canvas
        }
        Item {
            id: content
            anchors.fill: parent
        }
        CommandBar {
            id: commandBar
            objectName: "commandBar"
            x: frame.gap
            y: isBelow ? parent.height - height - frame.gap : frame.gap
            width: parent.width - 2 * frame.gap
            isBelow: frame._commandBelow
            hintArea: frame.hintArea
            command: frame.page.command
            low: frame.low
        }
        SubActionBar {
            id: tools
            x: frame.toolsLeft ? frame.gap : parent.width - width - frame.gap
            y: frame.freeArea.y
            page: frame.page
            low: frame.low
            room: frame.freeArea.height
        }
        Shield { anchors.fill: messages }
        ToastStack {
            id: messages
            readonly property bool _meetsHint: !commandBar.isBelow && commandBar.longHint > Math.max(0, x - frame.hintArea.x - 8)
            x: frame.toolsLeft ? frame.toastArea.x + 4 : frame.toastArea.x + frame.toastArea.width - width - 4
            y: frame.toastArea.y + (_meetsHint ? 40 : 0)
            toasts: frame.page.toasts
        }
    }
    Item {
        id: side
        anchors { top: appBar.bottom; bottom: parent.bottom }
        x: frame.toolsLeft ? actionBar.width : 0
        width: frame.sideBar?.visible ? frame.sideBar.width : 0
        data: frame.sideBar ? [frame.sideBar] : []
    }
    ActionBar {
        id: actionBar
        anchors { top: appBar.bottom; bottom: parent.bottom }
        x: frame.toolsLeft ? 0 : parent.width - width
        page: frame.page
        low: frame.low
    }
}
