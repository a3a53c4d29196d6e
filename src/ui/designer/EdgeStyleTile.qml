import QtQuick

// An edge style to choose.
PictureTile {
    id: tile

    property color edgeColor
    property string name

    implicitWidth: 176
    implicitHeight: 56
    pictureGround: "transparent"
    Accessible.name: name

    Swatch {
        x: 8
        anchors.verticalCenter: parent.verticalCenter
        size: 28
        stored: tile.edgeColor
    }
    TextLabel {
        x: 48
        width: parent.width - x - (tile.several ? 34 : 4)
        height: parent.height
        text: tile.name
        size: Theme.noteSize
        lineHeight: 18
        lineHeightMode: Text.FixedHeight
        wrapMode: Text.Wrap
        maximumLineCount: 2
        strong: tile.chosen
        color: tile.chosen ? Theme.accentInk : Theme.ink
    }
}
