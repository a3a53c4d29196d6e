import QtQuick
import Vardel.Ui

// Where the pieces of a job are laid on slabs.
DesignerFrame {
    id: root

    page: NestingPageModel {}
    menus: [
        ActionMenu { place: "menuFile"; page: root.page },
        SettingsMenu {},
        HelpMenu {}
    ]
    canvas: surface

    NestingSurface {
        id: surface
        objectName: "canvas"
        anchors.fill: parent
        focus: true
        page: root.page
        dark: Theme.dark
        freeArea: { // clear of the hint, and with room for the names of slabs
            const area = root.freeArea, hint = 32 + root.gap, name = 24
            return Qt.rect(area.x, area.y + name + (root._commandBelow ? 0 : hint), area.width, area.height - name - hint)
        }
    }
}
