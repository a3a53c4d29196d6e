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
        LaserMenu { page: root.page },
        SettingsMenu {},
        ActionMenu { place: "menuPrint"; page: root.page },
        HelpMenu {}
    ]
    canvas: surface
    readonly property rect _cardArea: { // beside the quick actions, above the chips
        const taken = quick.visible ? quick.width + gap : 0
        return Qt.rect(freeArea.x + (quick.isLeft ? taken : 0), freeArea.y, freeArea.width - taken, chips.y - freeArea.y - gap)
    }
    hintArea: {
        const taken = preview.isLeft && preview.isAbove !== _commandBelow ? preview.width + gap : 0
        return Qt.rect(_cardArea.x + taken, _cardArea.y, _cardArea.width - taken, _cardArea.height)
    }
    toastArea: { // beside the preview, not over it
        const area = _cardArea
        const taken = preview.visible && preview.isAbove && preview.isLeft === toolsLeft ? preview.width + gap : 0
        return Qt.rect(area.x + (toolsLeft ? taken : 0), root.freeArea.y, area.width - taken, area.height)
    }
    sideBar: PictureBar {
        pictures: root.page.pages
        movable: root.page.canTemplate
        visible: drawingBar.value ?? false
        onPicked: id => root.page.showPage(id)
        onMoreWanted: id => {
            if (!movable)
                return
            root.page.showPage(id)
            root.page.editPage(id)
        }
        onMoved: (from, to) => root.page.pages.move(from, to)
        onDropped: root.page.reorderPages()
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
        corners: [preview, summaryCard].filter(card => card.visible).map(card => Qt.rect(card.x, card.y, card.width, card.height))
        freeArea: { // clear of the hint
            const area = root._cardArea, hint = 32 + root.gap
            return Qt.rect(area.x, area.y + (root._commandBelow ? 0 : hint), area.width, area.height - hint)
        }
    }
    TextLabel {
        objectName: "emptyPage"
        x: surface.freeArea.x + 24
        y: surface.freeArea.y
        width: surface.freeArea.width - 48
        height: surface.freeArea.height
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        visible: text
        text: root.page.notice
        color: Theme.ink2
    }
    Shield {
        anchors.fill: chips
        visible: chips.visible
    }
    Row {
        id: chips
        visible: !laser.visible || laser.y + laser.height < y // else it needs the room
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
        id: laser
        page: root.page
        room: root.freeArea.height
        titleBar: root.titleBar
        x: root._cardArea.x + (root._cardArea.width - width) / 2
        y: root._cardArea.y + Math.max(0, root._cardArea.height - height) / 2
    }
    SummaryCard {
        id: summaryCard

        readonly property bool isBesideChips: x >= chips.x + chips.width + root.gap // else above them

        x: root._cardArea.x + root._cardArea.width - width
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

        x: isLeft ? root._cardArea.x : root._cardArea.x + root._cardArea.width - width
        y: isAbove ? root.freeArea.y : _below - height
        preview: root.page.preview
    }
    TurnCard {
        readonly property real _from: chips.x + chips.width + root.gap
        readonly property real _room: (summaryCard.visible && summaryCard.isBesideChips ? summaryCard.x - root.gap : root._cardArea.x + root._cardArea.width) - _from
        readonly property bool _fits: _room >= 300 // beside the chips, else above them

        x: _fits ? _from : chips.x
        y: _fits ? chips.y : chips.y - height - root.gap
        width: _fits ? Math.min(440, _room) : 360
        page: root.page
    }
}
