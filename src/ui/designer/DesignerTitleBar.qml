import QtQuick
import Vardel.Ui

// The menus of a designer, the job's title, and whether work is saved and a laser connected.
TitleBar {
    id: bar

    required property TemplatingPageModel page

    title: page.jobTitle

    menus: TitleMenus {
        ActionMenu { place: "menuFile"; page: bar.page }
        ActionMenu { place: "menuEdit"; page: bar.page }
        ActionMenu { place: "menuView"; page: bar.page }
        ActionMenu { place: "menuInsert"; page: bar.page }
        ActionMenu { place: "menuDraw"; page: bar.page }
        ActionMenu { place: "menuTools"; page: bar.page }
        LaserMenu { laser: bar.page.laser; onRenameWanted: rename.open() }
        ActionMenu { place: "menuSettings"; page: bar.page }
        ActionMenu { place: "menuPrint"; page: bar.page }
        ActionMenu { place: "menuHelp"; page: bar.page }
    }
    notes: [
        TitleNote {
            objectName: "saveState"
            text: Texts.of(bar.page.isSaved ? "Page_Saved" : "Page_NotSaved")
            icon.name: bar.page.isSaved ? "cloud_done" : "error"
            iconColor: bar.page.isSaved ? Theme.titleInk2 : Theme.titleWarn
        },
        TitleNote {
            objectName: "laserState"
            text: bar.page.laser.state
            icon.name: bar.page.laser.icon
            iconColor: bar.page.laser.isConnected ? Theme.titleOk : Theme.titleInk2
        }
    ]

    RenameLaserDialog {
        id: rename
        laser: bar.page.laser
    }
}
