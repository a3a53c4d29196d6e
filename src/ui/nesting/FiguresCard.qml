import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// How much of its slabs the layout takes, and what pieces lie on none.
Card {
    id: card

    required property NestingPageModel page
    property real room: Infinity // for its height; more scrolls

    readonly property LayoutFigures _figures: page.figures

    objectName: "summary"
    width: 268
    height: Math.min(content.height + 28, room)

    Shield {}
    Flickable {
        x: 10
        y: 14
        width: parent.width - x
        height: parent.height - 28
        contentHeight: content.height
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        T.ScrollBar.vertical: SlimScrollBar {}

        Column {
            id: content
            x: 6
            width: card.width - 32
            spacing: 8

            TextLabel {
                objectName: "summaryNotice"
                width: parent.width
                visible: !card._figures.hasSlabs
                text: Texts.of("Nesting_NoSlabs")
                wrapMode: Text.Wrap
                color: Theme.ink2
            }
            TextLabel {
                visible: card._figures.hasSlabs
                text: Texts.of("Nesting_Yield")
                size: Theme.labelSize
                color: Theme.ink2
            }
            Item {
                width: parent.width
                height: 30
                visible: card._figures.hasSlabs

                TextLabel {
                    objectName: "summaryYield"
                    height: parent.height
                    text: card._figures.percentUsed > 100 ? Texts.of("Nesting_YieldUnknown") : card._figures.percentUsed + " %"
                    size: card._figures.percentUsed > 100 ? 18 : 28
                    strong: true
                }
                TextLabel {
                    objectName: "summaryCounts"
                    anchors.right: parent.right
                    height: parent.height
                    text: card._figures.counts
                    size: Theme.noteSize
                    color: Theme.ink2
                }
            }
            Rectangle {
                width: parent.width
                height: 8
                visible: card._figures.hasSlabs && card._figures.percentUsed <= 100
                radius: 4
                color: Theme.line

                Rectangle {
                    width: parent.width * Math.min(100, card._figures.percentUsed) / 100
                    height: parent.height
                    radius: 4
                    color: Theme.ink2
                }
            }
            TextLabel {
                objectName: "summaryUsage"
                width: parent.width
                visible: card._figures.usage
                text: card._figures.usage
                size: Theme.noteSize
                color: Theme.ink2
                wrapMode: Text.Wrap
            }
            SummaryRows {
                objectName: "summaryArea"
                width: parent.width
                visible: card._figures.hasSlabs
                rows: [{name: Texts.of("Summary_Area"), length: card._figures.area}]
            }
            Rectangle {
                width: parent.width
                height: 1
                visible: card._figures.edges.length > 0
                color: Theme.line
            }
            SummaryRows {
                width: parent.width
                visible: card._figures.edges.length > 0
                rows: card._figures.edges
            }
            Rectangle {
                x: -6
                width: parent.width + 12
                height: 40
                visible: card._figures.unassigned
                radius: Theme.fieldRadius
                color: Theme.warnSoft

                Icon {
                    x: 10
                    anchors.verticalCenter: parent.verticalCenter
                    name: "warning"
                    size: 20
                    color: Theme.warn
                }
                TextLabel {
                    objectName: "summaryUnassigned"
                    x: 38
                    height: parent.height
                    text: card._figures.unassigned
                    size: Theme.noteSize
                    strong: true
                    color: Theme.warn
                }
            }
        }
    }
}
