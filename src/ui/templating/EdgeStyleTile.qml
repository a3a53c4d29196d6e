import QtQuick

// An edge style to choose, alone or with others: its colour as on the drawing and its name.
PictureTile {
    id: tile

    required property var modelData // with id, name and color

    height: 56
    pictureGround: "transparent"
    Accessible.name: modelData.name

    Swatch {
        x: 8
        anchors.verticalCenter: parent.verticalCenter
        size: 28
        stored: tile.modelData.color
    }
    TextLabel {
        x: 48
        width: parent.width - x - (tile.several ? 40 : 4)
        height: parent.height
        text: tile.modelData.name
        size: Theme.noteSize
        lineHeight: 18
        lineHeightMode: Text.FixedHeight
        wrapMode: Text.Wrap
        maximumLineCount: 2
        strong: tile.chosen
        color: tile.chosen ? Theme.accentInk : Theme.ink
    }
}
