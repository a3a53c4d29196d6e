import QtQuick
import QtQuick.Templates as T

// The menus of a title bar: TitleMenus { FlyoutMenu { title: "File" ... } }. While one is open, the mouse and the
// arrow keys change to the next.
Row {
    id: bar

    default property list<FlyoutMenu> menus
    readonly property int openIndex: {
        for (let i = 0; i < menus.length; ++i)
            if (menus[i].visible)
                return i
        return -1
    }

    onVisibleChanged: if (!visible && openIndex >= 0) menus[openIndex].close() // another page came

    // On an upright tablet many menus have less, so that they and the notes have room
    readonly property int _padding: Math.max(8, Math.min(Window.width < 1100 ? 16 : 26, Window.width / menus.length - 65))

    property double slidAt // when the mouse changed to another menu: the click that follows means to open it

    function open(index) {
        if (openIndex >= 0)
            menus[openIndex].close()
        const menu = menus[(index + menus.length) % menus.length]
        menu.open()
        menu.contentItem.forceActiveFocus() // for Left and Right before an entry is reached
    }

    Repeater {
        model: bar.menus.length

        BaseButton {
            id: button

            required property int index
            readonly property FlyoutMenu menu: bar.menus[index]
            readonly property bool isCovered: x + width - bar._padding / 2 > (bar.parent?.clear ?? Infinity) // by a note

            objectName: menu.objectName
            enabled: menu.enabled && !isCovered
            opacity: isCovered ? 0 : 1
            implicitWidth: caption.implicitWidth + bar._padding
            implicitHeight: 48
            text: menu.title
            Accessible.role: Accessible.ButtonMenu
            onClicked: {
                if (!menu.visible)
                    bar.open(index)
                else if (Date.now() - bar.slidAt > 600)
                    menu.close()
            }
            onHoveredChanged: {
                if (!hovered || bar.openIndex < 0 || menu.visible)
                    return
                bar.slidAt = Date.now()
                bar.open(index)
            }
            Component.onCompleted: {
                menu.parent = button
                menu.y = button.height
                menu.topMargin = button.height // a long menu scrolls below the title bar
                menu.barHeight = button.height
                menu.closePolicy = T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent
                menu.sideways.connect(step => bar.open(index + step))
            }

            background: Rectangle {
                color: button.menu.visible || button.down ? Theme.titleHi
                     : button.hovered ? Theme.between(Theme.title, Theme.titleHi) : "transparent"
                border.width: button.ringed ? 3 : 0
                border.color: Theme.accent
            }
            contentItem: TextLabel {
                id: caption
                text: button.text
                size: Theme.noteSize
                horizontalAlignment: Text.AlignHCenter
                color: button.enabled ? Theme.titleInk : Theme.titleInk2
            }
        }
    }
}
