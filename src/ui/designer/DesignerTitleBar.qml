import QtQuick
import Vardel.Ui

// The menus of a designer, the job's title, and whether work is saved and a laser connected.
TitleBar {
    id: bar

    required property DesignerPageModel page
    property alias actionMenus: menuRow.menus

    title: page.jobTitle
    menus: TitleMenus { id: menuRow }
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
}
