import QtQuick
import Vardel.Ui

// The photos of the site, with what was noted and drawn on them.
DesignerFrame {
    id: root

    page: PhotosPageModel {}
    menus: [
        ActionMenu { place: "menuFile"; page: root.page },
        ActionMenu { place: "menuJob"; page: root.page },
        LaserMenu { laser: root.page.laser; onRenameWanted: root.renameLaser() },
        ActionMenu { place: "menuPrint"; page: root.page },
        SettingsMenu {},
        HelpMenu {}
    ]

    commandFields: MarkUpFields { model: markUp }

    MarkUpModel {
        id: markUp
        page: root.page
    }
    MarkUpView {
        x: root.freeArea.x
        y: root.freeArea.y
        width: root.freeArea.width
        height: root.freeArea.height
        model: markUp
    }
}
