import QtQuick
import Vardel.Ui

// Where the pieces of a job are laid on slabs.
DesignerFrame {
    id: root

    page: NestingPageModel {}
    menus: [
        ActionMenu { place: "menuFile"; page: root.page },
        ActionMenu { place: "menuEdit"; page: root.page },
        ActionMenu { place: "menuView"; page: root.page },
        ActionMenu { place: "menuInsert"; page: root.page },
        ActionMenu { place: "menuPrint"; page: root.page },
        SettingsMenu {},
        HelpMenu {}
    ]
    sideBar: PictureBar {
        pictures: root.page.layouts
        visible: layoutBar.value ?? false
        onPicked: id => root.page.showLayout(id)
        onMoreWanted: id => {
            if (!root.page.canNest)
                return
            root.page.showLayout(id)
            root.page.editLayout(id)
        }
    }
    selector: LayoutSelector { page: root.page }
    canvas: surface

    Setting { id: layoutBar; group: "DesignerLayout"; key: "layoutBar" }
    Setting { id: summaryShown; group: "DesignerLayout"; key: "summaryDetails" }
    NestingSurface {
        id: surface
        objectName: "canvas"
        anchors.fill: parent
        focus: true
        page: root.page
        dark: Theme.dark
        freeArea: { // clear of the hint, and with room for the names of slabs
            const area = root.freeArea, hint = 32 + root.gap, name = 24
            const aside = figures.visible ? figures.width + root.gap : 0
            return Qt.rect(area.x, area.y + name + (root._commandBelow ? 0 : hint), area.width - aside, area.height - name - hint)
        }
    }
    TextLabel {
        objectName: "emptyLayout"
        x: root.freeArea.x + 24
        y: root.freeArea.y
        width: root.freeArea.width - 48
        height: root.freeArea.height
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        visible: text
        text: root.page.notice
        color: Theme.ink2
    }
    FiguresCard {
        id: figures
        x: root.freeArea.x + root.freeArea.width - width
        y: root.freeArea.y + root.freeArea.height - height
        visible: (summaryShown.value ?? false) && !root.page.notice
        page: root.page
        room: root.freeArea.height
    }
}
