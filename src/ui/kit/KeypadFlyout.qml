import QtQuick
import Vardel.Ui

// A keypad beside the favourites of a length, or beside the dial of an angle where there is room for one. What is typed
// counts at once; the owner keeps the favourites.
Flyout {
    id: flyout

    required property KeypadModel keypad
    property alias caption: pad.caption
    property bool hasFavorites: false
    property var favorites: [] // rows of Favorites

    signal starred(real value)
    signal unstarred(int index)

    readonly property bool _hasDial: keypad.kind === KeypadModel.Angle && dial.size >= 208
    readonly property int _aside: _hasDial ? dial.size + 20 : hasFavorites ? 198 : 0

    function _leave(forward) { // by Tab, for the next field
        close()
        let next = opener
        do next = next.nextItemInFocusChain(forward)
        while (next instanceof IconButton) // such as the star beside a size
        next.forceActiveFocus(forward ? Qt.TabFocusReason : Qt.BacktabFocusReason)
    }

    padding: 0
    contentWidth: _aside + 438
    contentHeight: pad.y + pad.height + 14
    onAboutToShow: {
        keypad.isSubtracting = false
        keypad.start()
        list.showFirst()
    }
    onVisibleChanged: if (visible) pad.forceActiveFocus(Qt.PopupFocusReason) // before it has faded in

    Rectangle {
        x: 1
        y: 1
        width: 197
        height: parent.height - 2
        visible: flyout.hasFavorites
        radius: Theme.cardRadius - 1
        color: Theme.alt

        Rectangle { // square where the keypad begins
            anchors.right: parent.right
            width: parent.radius
            height: parent.height
            color: parent.color
        }
        TextLabel {
            x: 15
            y: 14
            text: Texts.of("Keypad_Favorites")
            size: Theme.noteSize
            strong: true
        }
        FavoriteList {
            id: list
            objectName: "favorites"
            x: 8
            y: 44
            width: 183
            height: parent.height - y - 6
            rows: flyout.favorites
            Keys.onTabPressed: flyout._leave(true)
            Keys.onBacktabPressed: flyout._leave(false)
            onChosen: row => {
                flyout.keypad.pick(row.value, row.unitType ?? -1)
                flyout.close()
            }
            onRemoved: index => flyout.unstarred(index)
        }
    }
    AngleDial {
        id: dial
        objectName: "dial"
        x: 16
        anchors.verticalCenter: parent.verticalCenter
        visible: flyout._hasDial
        size: Math.min(340, (flyout.parent?.Window.width ?? 0) - 2 * flyout.room - 438 - 20)
        degrees: flyout.keypad.value
        onPicked: degrees => flyout.keypad.pick(degrees)
    }
    Keypad {
        id: pad
        x: flyout._aside + 12
        y: 16
        focus: true
        Keys.onTabPressed: flyout._leave(true)
        Keys.onBacktabPressed: flyout._leave(false)
        KeyNavigation.left: flyout.hasFavorites && flyout.favorites.length > 0 ? list : null
        keypad: flyout.keypad
        canStar: flyout.hasFavorites
        isStarred: flyout.favorites.some(row => Math.abs(row.value - flyout.keypad.value) < 0.001)
        onEntered: flyout.close()
        onStarred: flyout.starred(flyout.keypad.value)
    }
}
