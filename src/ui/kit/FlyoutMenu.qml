import QtQuick
import QtQuick.Templates as T

// A menu as wide as its longest entry. Holds MenuEntry, MenuLine and further FlyoutMenus.
T.Menu {
    id: menu

    property int widestEntry: 286 // longer texts are cut
    // Most menus never are. Entries that a Repeater makes wait for it: made together with their page, they would come
    // in any order.
    property bool wasOpened: false
    property real barHeight: 0 // of a strip at the top of the window that takes taps while the menu is open

    signal sideways(int step) // Left or Right where there is no submenu to close or open

    // Below its parent, or above it where so many entries have no room.
    function openBelow(entries) {
        const needed = 50 * entries + topPadding + bottomPadding // they may not be there yet
        const isAbove = parent.mapToItem(null, 0, parent.height).y + 12 + needed > parent.Window.height
        y = isAbove ? -8 - needed : parent.height + 4
        open()
    }

    margins: 8
    padding: 7
    topPadding: 11
    rightPadding: implicitHeight > height ? 15 : 7 // the scroll bar lies beside the entries
    topInset: 4 // keeps the halo clear of what opened the menu
    overlap: 2
    focus: true
    cascade: true
    dim: !(parent instanceof T.MenuItem)
    T.Overlay.modeless: Shade { y: menu.barHeight }
    implicitWidth: Math.max(232, contentItem.widest + leftPadding + rightPadding)
    implicitHeight: contentHeight + topPadding + bottomPadding
    height: {
        const most = (parent?.Window.height ?? 0) - Math.max(topMargin, 8) - 8
        return most <= 0 || implicitHeight <= most ? implicitHeight : topPadding + bottomPadding + _cut(most - topPadding - bottomPadding)
    }

    // A menu too long for its room ends in the middle of an entry: there is more.
    function _cut(room) {
        let cut = room
        for (let i = 0, y = 0; i < count && y < room; ++i) {
            const entry = itemAt(i).height
            if (entry >= 40 && y + entry / 2 <= room)
                cut = y + entry / 2
            y += entry
        }
        return cut
    }

    onAboutToShow: {
        wasOpened = true
        contentItem.positionViewAtBeginning()
    }

    delegate: MenuEntry {}
    background: Card {}
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.menuFade } }

    contentItem: ListView {
        id: list

        readonly property real widest: {
            let width = 0
            for (let i = 0; i < count; ++i)
                width = Math.max(width, itemAtIndex(i)?.implicitWidth ?? 0)
            return Math.min(width, menu.widestEntry)
        }
        implicitHeight: contentHeight
        cacheBuffer: 10000
        model: menu.contentModel
        interactive: contentHeight > height
        clip: interactive
        keyNavigationEnabled: false // the menu does it
        currentIndex: menu.currentIndex
        T.ScrollBar.vertical: SlimScrollBar {
            parent: list.parent
            x: list.x + list.width
            y: list.y
            height: list.height
        }

        Keys.onUpPressed: event => { // from the last entry, when none is reached yet
            event.accepted = menu.currentIndex < 0
            for (let i = count; event.accepted && menu.currentIndex < 0 && --i >= 0;)
                if (menu.itemAt(i).enabled && menu.itemAt(i) instanceof T.MenuItem)
                    menu.currentIndex = i
        }
        Keys.onLeftPressed: event => {
            event.accepted = !(menu.parent instanceof T.MenuItem)
            if (event.accepted)
                menu.sideways(-1)
        }
        Keys.onRightPressed: event => {
            event.accepted = !(menu.parent instanceof T.MenuItem) && !menu.itemAt(menu.currentIndex)?.subMenu
            if (event.accepted)
                menu.sideways(1)
        }
    }
}
