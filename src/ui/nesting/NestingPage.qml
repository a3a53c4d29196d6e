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
}
