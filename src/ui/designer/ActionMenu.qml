import QtQuick
import Vardel.Ui

// A menu of the title bar with the page's actions for it.
FlyoutMenu {
    id: menu

    required property QtObject page // of any designer
    required property string place
    property bool _wasOpened: false // most menus never are: their entries are made when they are wanted

    objectName: place
    title: Texts.of("Action_" + place)

    onAboutToShow: {
        _wasOpened = true
        page.menuOpened(place)
    }

    Repeater {
        model: menu._wasOpened ? menu.page.actions(menu.place) : []
        ActionEntry {
            required property var modelData
            entry: modelData
        }
    }
}
