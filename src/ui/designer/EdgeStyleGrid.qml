import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Edge styles in two columns; one is chosen, or `several`. For the keyboard they are one stop: the arrows go from style to
// style.
GridView {
    id: grid

    property var styles: [] // maps of id, name and color
    property var picked: [] // their ids
    property bool several: false
    readonly property int _tileWidth: several ? 206 : 176
    property bool _hasKeys: false // were used since it opened

    signal chosen(int id) // by the user

    x: -4
    leftMargin: 4 // for focus rings
    implicitWidth: 2 * cellWidth + 8
    implicitHeight: Math.min(contentHeight, 7 * cellHeight) - 8
    cellWidth: _tileWidth + 8
    cellHeight: 64
    interactive: contentHeight - 8 > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    model: styles
    activeFocusOnTab: true
    keyNavigationEnabled: true
    highlightMoveDuration: 0
    onVisibleChanged: {
        _hasKeys = false
        if (visible && !several)
            currentIndex = Math.max(0, styles.findIndex(style => picked.includes(style.id))) // brings it into sight
        if (visible && currentItem)
            currentItem.focus = true
    }
    Keys.onPressed: event => {
        _hasKeys = true
        event.accepted = false
    }
    T.ScrollBar.vertical: SlimScrollBar { visible: grid.interactive }

    delegate: EdgeStyleTile {
        required property var modelData

        objectName: "edgeStyle" + modelData.id
        width: grid._tileWidth
        focusPolicy: Qt.NoFocus
        ringed: visualFocus || (activeFocus && grid._hasKeys)
        name: modelData.name
        edgeColor: modelData.color
        several: grid.several
        chosen: grid.picked.includes(modelData.id)
        onClicked: grid.chosen(modelData.id)
    }
}
