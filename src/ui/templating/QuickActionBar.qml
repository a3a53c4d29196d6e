import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The user's quick actions. A tap starts one; held or clicked with the right button, it opens in the editor; dragged, it
// changes its place.
Card {
    id: bar

    required property TemplatingPageModel page
    required property bool low
    required property real room // for its height; more actions scroll

    readonly property bool isLeft: place.value === 0 // else right
    readonly property int _tileHeight: low ? 56 : 64

    objectName: "quickActions"
    visible: shown.value
    implicitWidth: 104
    implicitHeight: Theme.tilesInSight(room - buttons.height - 8, _tileHeight, list.count) + buttons.height + 8

    Setting { id: shown; group: "Designer"; key: "uxQuickActions" }
    Setting { id: place; group: "Designer"; key: "uxQuickActionsLocation" }
    QuickActionsModel {
        id: quickActions
        page: bar.page
    }

    Shield {}

    ListView {
        id: list

        readonly property bool scrolls: contentHeight > height // also while a row is dragged

        x: 4
        y: 4
        width: 96
        height: buttons.y - y
        enabled: bar.page.canTemplate
        model: quickActions
        interactive: scrolls
        boundsBehavior: Flickable.StopAtBounds
        clip: scrolls
        T.ScrollBar.vertical: SlimScrollBar { rightPadding: 0 }
        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 120 } }

        delegate: Tile {
            id: tile

            required property int index
            required property var model

            objectName: "quickAction" + index
            width: list.scrolls ? 90 : 96 // beside the scroll bar
            height: bar._tileHeight
            z: drag.isMoving ? 1 : 0
            enabled: model.canStart
            chosen: drag.isMoving
            text: model.name
            icon.name: model.icon
            onClicked: if (drag.isTap) quickActions.run(index)

            contentItem: Item {
                Column {
                    width: parent.width
                    anchors.verticalCenter: parent.verticalCenter
                    spacing: symbol.visible && caption.lineCount > 1 ? -3 : 0 // closer to its own icon than to the next one

                    Swatch {
                        objectName: "quickActionStyle"
                        anchors.horizontalCenter: parent.horizontalCenter
                        visible: tile.model.edgeColor !== undefined
                        size: 22
                        stored: tile.model.edgeColor ?? "transparent"
                    }
                    Icon {
                        id: symbol
                        anchors.horizontalCenter: parent.horizontalCenter
                        visible: tile.model.edgeColor === undefined
                        name: tile.icon.name
                        size: caption.lineCount > 1 ? 20 : tile.icon.width
                        color: tile.icon.color
                    }
                    TextLabel {
                        id: caption
                        x: 2
                        width: parent.width - 4
                        horizontalAlignment: Text.AlignHCenter
                        text: tile.text.replace(/(\d) (?=[cm]m\b)/g, "$1\u00a0") // a number keeps its unit beside it
                        size: Theme.labelSize
                        wrapMode: Text.Wrap
                        maximumLineCount: 2
                        lineHeight: 14
                        lineHeightMode: Text.FixedHeight
                        color: tile.icon.color
                    }
                }
            }
            RowDrag {
                id: drag
                list: tile.ListView.view
                index: tile.index
                onMoved: to => quickActions.move(tile.index, to)
                onMoreWanted: quickActions.edit(tile.index)
            }
        }
    }
    Item {
        id: buttons
        x: 4
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 4
        width: 96
        height: 48

        Rectangle {
            x: 8
            width: parent.width - 16
            height: 1
            visible: list.count > 0
            color: Theme.line
        }
        IconButton {
            objectName: "addQuickAction"
            enabled: quickActions.canAdd
            icon.name: "add"
            icon.color: enabled ? Theme.ink : Theme.off
            text: Texts.of("QuickActions_Add")
            onClicked: {
                quickActions.add()
                list.positionViewAtEnd()
            }
            onDoubleClicked: {} // a double tap adds one
        }
        IconButton {
            objectName: "quickActionsMenu"
            x: 48
            enabled: bar.page.canTemplate
            icon.name: "more_vert"
            icon.color: enabled ? Theme.ink : Theme.off
            text: Texts.of("QuickActions_More")
            onClicked: menu.openBelow(2)

            FlyoutMenu {
                id: menu

                MenuEntry {
                    objectName: "editQuickActions"
                    icon.name: "edit"
                    text: Texts.of("QuickActions_Edit")
                    onTriggered: quickActions.edit(-1)
                }
                MenuEntry {
                    objectName: "resetQuickActions"
                    icon.name: "restart_alt"
                    text: Texts.of("QuickActions_Reset")
                    onTriggered: quickActions.reset()
                }
            }
        }
    }
}
