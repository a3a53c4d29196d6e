import QtQuick
import QtQuick.Templates as T

// The menus of a title bar: TitleMenus { FlyoutMenu { title: "File" ... } }
T.MenuBar {
    id: bar

    implicitWidth: contentItem.implicitWidth
    implicitHeight: 48

    contentItem: Row {
        Repeater { model: bar.contentModel }
    }
    delegate: T.MenuBarItem {
        id: item

        implicitWidth: caption.implicitWidth + 26
        implicitHeight: 48
        hoverEnabled: true

        background: Rectangle {
            color: item.highlighted || item.down ? Theme.titleHi : item.hovered ? Theme.between(Theme.title, Theme.titleHi) : "transparent"
        }
        contentItem: TextLabel {
            id: caption
            text: item.text
            size: Theme.noteSize
            horizontalAlignment: Text.AlignHCenter
            color: item.enabled ? Theme.titleInk : Theme.titleInk2
        }
    }
}
