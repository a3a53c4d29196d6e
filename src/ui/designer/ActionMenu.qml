import QtQuick
import Vardel.Ui

// A menu of the title bar with the page's actions for it.
FlyoutMenu {
    id: menu

    required property QtObject page // of any designer
    required property string place

    objectName: place
    title: Texts.of("Action_" + place)
    widestEntry: 400 // the names of actions are shown whole

    onAboutToShow: page.menuOpened(place)

    Repeater {
        model: menu.wasOpened ? menu.page.actions(menu.place) : []
        ActionEntry {
            required property var modelData
            entry: modelData
        }
    }
}
