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
    hintArea: {
        const taken = preview.isLeft && preview.isAbove !== _commandBelow ? preview.width + gap : 0
        return Qt.rect(surface.freeArea.x + taken, surface.freeArea.y, surface.freeArea.width - taken, surface.freeArea.height)
    }
    toastArea: { // beside the preview, not over it
        const area = surface.freeArea
        const taken = preview.isAbove && preview.isLeft === toolsLeft ? preview.width + gap : 0
        return Qt.rect(area.x + (toolsLeft ? taken : 0), root.freeArea.y, area.width - taken, area.height)
    }
    sideBar: DrawingBar {
        page: root.page
        visible: drawingBar.value ?? false
    }
    selector: PageSelector { page: root.page }

    Setting { id: drawingBar; group: "DesignerTemplate"; key: "drawingBar" }
    Setting { id: summaryShown; group: "DesignerTemplate"; key: "summaryDetails" }
    Setting { id: previewPlace; group: "Designer"; key: "uxPreviewPopupLocation" }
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
    TextLabel {
        objectName: "noPages"
        x: surface.freeArea.x
        y: surface.freeArea.y
        width: surface.freeArea.width
        height: surface.freeArea.height
        horizontalAlignment: Text.AlignHCenter
        visible: root.page.hasNoPages
        text: Texts.of("Page_NoneHelp")
        color: Theme.ink2
    }
    Shield { anchors.fill: chips }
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
    LaserPanel {
        page: root.page
        x: surface.freeArea.x + (surface.freeArea.width - width) / 2
        y: surface.freeArea.y + Math.max(0, surface.freeArea.height - height) / 2
    }
    SummaryCard {
        id: summaryCard

        readonly property bool isBesideChips: x >= chips.x + chips.width + root.gap // else above them

        x: surface.freeArea.x + surface.freeArea.width - width
        y: (isBesideChips ? chips.y + chips.height : chips.y - root.gap) - height
        visible: summaryShown.value ?? false
        summary: root.page.summary
    }
    PreviewCard {
        id: preview

        readonly property int _place: previewPlace.value ?? 6
        readonly property bool isLeft: _place !== 6 && _place !== 7
        readonly property bool isAbove: _place !== 5 && _place !== 7
        readonly property int _below: !isLeft && summaryCard.visible ? summaryCard.y - root.gap : chips.y - root.gap

        x: isLeft ? surface.freeArea.x : surface.freeArea.x + surface.freeArea.width - width
        y: isAbove ? root.freeArea.y : _below - height
        preview: root.page.preview
    }
    TurnCard {
        readonly property real _from: chips.x + chips.width + root.gap
        readonly property real _room: (summaryCard.visible && summaryCard.isBesideChips ? summaryCard.x - root.gap : surface.freeArea.x + surface.freeArea.width) - _from
        readonly property bool _fits: _room >= 300 // beside the chips, else above them

        x: _fits ? _from : chips.x
        y: _fits ? chips.y : chips.y - height - root.gap
        width: _fits ? Math.min(440, _room) : 360
        page: root.page
    }
}
