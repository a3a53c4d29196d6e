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
    sideBar: DrawingBar {
        page: root.page
        visible: drawingBar.value ?? false
    }
    selector: PageSelector { page: root.page }

    Setting { id: drawingBar; group: "DesignerTemplate"; key: "drawingBar" }
    DrawingSurface {
        id: surface
        objectName: "canvas"
        anchors.fill: parent
        page: root.page
        dark: Theme.dark
        freeArea: Qt.rect(root.freeArea.x, root.freeArea.y, root.freeArea.width, chips.y - root.freeArea.y - root.gap)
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
}
