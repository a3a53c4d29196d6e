import QtQuick
import Vardel.Ui

// Area and finished edges of the page shown.
Card {
    id: card

    required property PageSummary summary

    objectName: "summary"
    width: 268
    height: content.height + 28

    Shield {}
    Column {
        id: content
        x: 16
        y: 14
        width: parent.width - 32
        spacing: 6

        TextLabel {
            objectName: "summaryNotice"
            width: parent.width
            visible: text
            text: card.summary.notice
            wrapMode: Text.Wrap
            color: card.summary.hasErrors ? Theme.warn : Theme.ink2
        }
        TextLabel {
            visible: !card.summary.notice
            text: Texts.of("Summary_Area")
            size: Theme.labelSize
            color: Theme.ink2
        }
        TextLabel {
            objectName: "summaryArea"
            visible: !card.summary.notice
            text: card.summary.area
            size: 22
            strong: true
        }
        SummaryRows {
            width: parent.width
            visible: !card.summary.notice
            rows: card.summary.edges
        }
    }
}
