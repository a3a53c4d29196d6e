import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Edge styles in two columns; one is chosen, or `several`.
GridView {
    id: grid

    property var styles: [] // maps of id, name and color
    property var picked: [] // their ids
    property bool several: false
    readonly property int _tileWidth: several ? 206 : 176

    signal chosen(int id) // by the user

    implicitWidth: 2 * cellWidth + 4
    implicitHeight: Math.min(contentHeight, 7 * cellHeight) - 8
    cellWidth: _tileWidth + 8
    cellHeight: 64
    interactive: contentHeight - 8 > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    model: styles
    onVisibleChanged: {
        const chosen = visible && !several ? styles.findIndex(style => picked.includes(style.id)) : -1
        if (chosen >= 0)
            positionViewAtIndex(chosen, GridView.Contain)
    }
    T.ScrollBar.vertical: SlimScrollBar { visible: grid.interactive }

    delegate: EdgeStyleTile {
        required property var modelData

        objectName: "edgeStyle" + modelData.id
        width: grid._tileWidth
        name: modelData.name
        edgeColor: modelData.color
        several: grid.several
        chosen: grid.picked.includes(modelData.id)
        onClicked: grid.chosen(modelData.id)
    }
}
