import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Vardel.Ui

// A frameless window that the system still moves and resizes. Pages bring their own TitleBar.
T.ApplicationWindow {
    id: window

    property alias page: guard.page // whose place the next one takes
    property bool isSeen: false // the first frame is there
    readonly property var _shades: Array.from(T.Overlay.overlay?.children ?? []).filter(item => item instanceof Shade)
    readonly property bool isCovered: _shades.length > 0 // by whatever is open over the page: keys are not for it
    readonly property bool isAsking: _shades.some(shade => shade.isDialog)
    // As far down as no on-screen keyboard covers it; that lies on the screen, not in the window. Some dock there like a
    // panel: then the system makes the window lower, but not below its least height.
    readonly property real clearHeight: {
        const keyboard = Qt.inputMethod.keyboardRectangle
        const top = keyboard.y - y
        const clear = Qt.inputMethod.visible && keyboard.height > 0 && top > 0 ? Math.min(height, top) : height
        return visibility === Window.Maximized ? Math.min(clear, screenRoom.height) : clear
    }
    property rect screenRoom: WindowPlace.room(window)
    readonly property bool _resizable: visibility === Window.Windowed

    width: 1600
    height: 1000
    // Of a common tablet at 200 %, upright or not. GNOME gets maximized windows wrong whose least size changes.
    minimumWidth: 540
    minimumHeight: 440
    flags: Qt.Window | Qt.FramelessWindowHint
    color: Theme.canvas
    font.family: "Open Sans"

    onScreenChanged: screenRoom = WindowPlace.room(window)
    Screen.onDesktopGeometryChanged: screenRoom = WindowPlace.room(window)
    onIsCoveredChanged: guard.comeFirst()
    onActiveFocusItemChanged: _reveal(activeFocusItem)

    // What the Tab key reaches scrolls into sight, whatever it lies in.
    function _reveal(item) {
        if (![Qt.TabFocusReason, Qt.BacktabFocusReason].includes(item?.focusReason))
            return
        const ring = 8
        const nearest = (now, start, length, room) => Math.min(Math.max(now, start + length + ring - room), start - ring)
        for (let view = item.parent; view; view = view.parent) {
            if (!(view instanceof Flickable))
                continue
            const at = item.mapToItem(view.contentItem, 0, 0)
            if (view.contentHeight > view.height)
                view.contentY = nearest(view.contentY, at.y, item.height, view.height)
            if (view.contentWidth > view.width)
                view.contentX = nearest(view.contentX, at.x, item.width, view.width)
            view.returnToBounds()
        }
    }

    // A field that went out of sight gives up the keys, once what took its place could take them: a menu that closes hands
    // them back to it. They go to the page or dialog around it, of which on-screen keyboards hear.
    readonly property bool _typesUnseen: activeFocusItem?.visible === false
                                         && (activeFocusItem instanceof TextInput || activeFocusItem instanceof TextEdit)
    on_TypesUnseenChanged: Qt.callLater(_leaveUnseen)
    function _leaveUnseen() {
        if (!_typesUnseen)
            return
        let part = activeFocusItem
        for (let scope = part; !scope.visible || !scope.activeFocus || scope instanceof Loader; scope = scope.parent)
            part = scope.activeFocus ? scope : part
        part.focus = false
    }
    Connections {
        target: window
        enabled: !window.isSeen
        function onFrameSwapped() { window.isSeen = true }
    }
    TapGuard {
        id: guard
        window: window
        onHasMouseChanged: Theme.hasMouse = hasMouse
    }
    Repeater {
        parent: window.contentItem.parent // beside all that opens over the page
        model: !window.isSeen ? [] : [
            Qt.LeftEdge, Qt.RightEdge, Qt.TopEdge, Qt.BottomEdge,
            Qt.LeftEdge | Qt.TopEdge, Qt.RightEdge | Qt.TopEdge, Qt.LeftEdge | Qt.BottomEdge, Qt.RightEdge | Qt.BottomEdge
        ]

        MouseArea {
            id: handle

            required property int modelData
            readonly property bool atLeft: modelData & Qt.LeftEdge
            readonly property bool atRight: modelData & Qt.RightEdge
            readonly property bool atTop: modelData & Qt.TopEdge
            readonly property bool atBottom: modelData & Qt.BottomEdge
            readonly property int rim: (atLeft || atRight) && (atTop || atBottom) ? 12 : 5

            property point _at

            z: 10000000 // above that, too
            x: atRight ? window.width - rim : 0
            y: atBottom ? window.height - rim : 0
            width: atLeft || atRight ? rim : window.width
            height: atTop || atBottom ? rim : window.height
            visible: window._resizable
            cursorShape: (atLeft && atTop) || (atRight && atBottom) ? Qt.SizeFDiagCursor : (atLeft || atRight) && (atTop || atBottom) ? Qt.SizeBDiagCursor
                       : atLeft || atRight ? Qt.SizeHorCursor : Qt.SizeVerCursor
            // Not at once: after a mere tap the system would hold the window until the next one.
            // Fingers are too thick for it: they want what lies there.
            onPressed: mouse => {
                mouse.accepted = mouse.source === Qt.MouseEventNotSynthesized
                _at = Qt.point(mouse.x, mouse.y)
            }
            onPositionChanged: mouse => {
                if (Math.abs(mouse.x - _at.x) + Math.abs(mouse.y - _at.y) > 3)
                    WindowPlace.drag(handle, modelData)
            }
        }
    }
}
