import QtQuick
import QtQuick.Window
import Vardel.Ui

// The window's own title bar: mark, menus, title, notes on the right, window buttons. Moves the window. Where there
// is little room the notes lose their words, the last one last; then the title gives way, then the first notes. An
// urgent one stays, if need be in the place of the last menu. In the narrowest windows the mark goes, then "minimize".
Rectangle {
    id: bar

    property string title
    property alias menus: left.data
    property alias notes: right.data
    readonly property var _window: Window.window
    readonly property real _room: width - 3 * 48 - left.width // left of the menus, beside all the window's buttons
    readonly property bool _isCovered: _window?.isAsking ?? false // all but the window's own buttons

    implicitHeight: Theme.titleBarHeight
    color: Theme.title

    function _resize() {
        if (_window.visibility === Window.Maximized)
            _window.showNormal()
        else
            _window.showMaximized()
    }

    // A DragHandler would keep its grab after the system took over.
    MouseArea {
        id: handle

        property point from

        z: bar._isCovered ? 1 : 0
        anchors.fill: parent
        hoverEnabled: bar._isCovered
        onPressed: mouse => from = Qt.point(mouse.x, mouse.y)
        onPositionChanged: mouse => {
            if (pressed && Math.abs(mouse.x - from.x) + Math.abs(mouse.y - from.y) > 6)
                WindowPlace.drag(handle)
        }
        onDoubleClicked: bar._resize()
    }
    Logo {
        visible: bar._room >= 48
        x: 17
        anchors.verticalCenter: parent.verticalCenter
    }
    Row {
        id: left
        readonly property real clear: place.urgent ? place.x - x : Infinity // of notes
        x: Math.max(6, Math.min(48, bar._room))
    }
    TextLabel {
        id: name
        readonly property real middle: (parent.width - implicitWidth) / 2
        x: Math.max(left.x + left.width + 12, Math.min(middle, place.x - implicitWidth - 12))
        width: Math.min(implicitWidth, place.x - x - 12)
        visible: width >= Math.min(implicitWidth, 60) // a few letters of a long one say nothing
        height: parent.height
        text: bar.title
        size: Theme.noteSize
        strong: true
        color: Theme.titleInk
    }
    Item {
        id: place

        readonly property real end: buttons.x - 6
        readonly property real room: end - left.x - left.width
        // Of the notes that don't lie over the menus. Not bound to `width` itself: Qt 6.4 crashes when that depends on more
        // than four other sizes.
        readonly property real shown: Array.from(right.children).reduceRight(
            (sum, note) => note.visible && sum + note.width <= room ? sum + note.width : sum, 0)
        // Not among these: it alone is seen then.
        readonly property Item urgent: Array.from(right.children).find(
            note => note.visible && note.isUrgent && note.x + 1 < right.width - shown) ?? null

        x: end - width
        width: urgent ? urgent.width : shown
        height: parent.height
        clip: width < right.width

        Row {
            id: right

            // The notes without room for their words: the first ones, as few as need be
            readonly property var tight: {
                const notes = Array.from(children).filter(note => note.visible), found = []
                let lacking = left.x + left.width + 12 + (bar.title ? name.implicitWidth + 12 : 0) - place.end
                for (const note of notes)
                    lacking += note.fullWidth ?? note.width
                for (const note of notes) {
                    if (lacking > 0 && note.fullWidth) {
                        found.push(note)
                        lacking -= note.fullWidth - 48
                    }
                }
                return found
            }
            x: place.urgent ? -place.urgent.x : place.width - width
        }
    }
    Row {
        id: buttons
        z: 2
        anchors.right: parent.right

        Repeater {
            model: [
                { icon: "minimize", text: Texts.of("Kit_Minimize"), act: () => WindowPlace.minimize(bar._window) },
                { icon: "crop_square", text: Texts.of("Kit_Maximize"), act: bar._resize },
                { icon: "close", text: Texts.of("Kit_Close"), act: () => bar._window.close() }
            ]

            BaseButton {
                id: button

                required property var modelData

                objectName: modelData.icon + "Window"
                visible: modelData.icon !== "minimize" || bar._room >= 6
                implicitWidth: 48
                implicitHeight: 48
                focusPolicy: Qt.NoFocus
                Accessible.name: modelData.text
                onClicked: modelData.act()

                background: Rectangle { color: button.down || button.hovered ? Theme.titleHi : "transparent" }
                contentItem: Item {
                    Icon {
                        anchors.centerIn: parent
                        name: button.modelData.icon
                        size: 18
                        color: Theme.titleInk2
                    }
                }
            }
        }
    }
}
