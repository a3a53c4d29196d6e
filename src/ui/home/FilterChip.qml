import QtQuick

// What narrows the list of jobs, in a few words: one choice by its name, several by their number. The default children
// stand before the text.
BaseButton {
    id: chip

    default property alias mark: marks.data
    property bool quiet: false
    property var entries: [] // maps with name and isChosen; all of them narrow nothing
    property string several // text for a number of them

    readonly property var chosen: {
        const chosen = entries.filter(entry => entry.isChosen)
        return chosen.length < entries.length ? chosen : []
    }

    text: chosen.length > 1 ? several.arg(chosen.length) : chosen[0]?.name ?? ""
    visible: text !== ""
    implicitHeight: 48

    background: Rectangle {
        radius: height / 2
        color: chip.down ? Theme.press : chip.quiet ? (chip.hovered ? Theme.hover : "transparent")
             : chip.hovered ? Theme.between(Theme.panel, Theme.press) : Theme.panel
        border.width: 1
        border.color: Theme.edge

        FocusRing { shown: chip.ringed; controlRadius: parent.radius }
    }
    contentItem: Item {
        implicitWidth: marks.width + words.width + 44

        Row {
            id: marks
            x: 16
            anchors.verticalCenter: parent.verticalCenter
        }
        TextLabel {
            id: words
            x: marks.x + marks.width + 10
            width: Math.min(implicitWidth, 200)
            height: parent.height
            text: chip.text
            size: Theme.noteSize
            strong: true
        }
    }
}
