import QtQuick
import Vardel.Ui

// Where a job is measured and drawn.
DesignerFrame {
    id: root

    page: TemplatingPageModel {}
    menus: [
        ActionMenu { place: "menuFile"; page: root.page },
        ActionMenu { place: "menuEdit"; page: root.page },
        ActionMenu { place: "menuView"; page: root.page },
        ActionMenu { place: "menuInsert"; page: root.page },
        ActionMenu { place: "menuDraw"; page: root.page },
        ActionMenu { place: "menuTools"; page: root.page },
        LaserMenu { laser: root.page.laser; onRenameWanted: root.renameLaser() },
        SettingsMenu {},
        ActionMenu { place: "menuPrint"; page: root.page },
        HelpMenu {}
    ]
    canvas: surface
    selector: PageSelector { page: root.page }

    DrawingSurface {
        id: surface
        objectName: "canvas"
        anchors.fill: parent
        page: root.page
        dark: Theme.dark
        freeArea: {
            const taken = quick.visible ? quick.width + root.gap : 0
            return Qt.rect(root.freeArea.x + (quick.isLeft ? taken : 0), root.freeArea.y, root.freeArea.width - taken,
                           chips.y - root.freeArea.y - root.gap)
        }
    }
    MouseArea { anchors.fill: chips } // a tap between chips is none on the drawing
    Row {
        id: chips
        x: 124
        y: root.freeArea.y + root.freeArea.height - height
        spacing: 8

        EdgeStyleChip { page: root.page }
        PanLock { page: root.page }
    }
    QuickActionBar {
        id: quick
        x: isLeft ? root.freeArea.x : root.freeArea.x + root.freeArea.width - width
        y: root.freeArea.y
        page: root.page
        low: root.low
        room: chips.y - y - root.gap
    }
}
