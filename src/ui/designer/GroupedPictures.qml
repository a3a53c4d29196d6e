import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Pictures under the names of what they belong to, such as photos under those of their pages. As in a single grid,
// only what is in sight is made: each group has a grid as high as the view, which moves along with it.
Flickable {
    id: view

    property alias model: pictures.pictures
    property bool several: false
    property bool fills: false
    readonly property int _top: 30 // for the name of a group

    signal chosen(int index, string itemId) // its place in the whole list
    signal held(int index, string itemId)

    function _reach(top, bottom) {
        contentY = Math.max(bottom - height, Math.min(contentY, top))
    }
    function _reachChosen() {
        for (let i = 0; i < groups.count; ++i) {
            const group = groups.itemAt(i), row = group.modelData.firstChosen()
            if (row >= 0)
                return group.reach(row)
        }
    }

    implicitWidth: 4 * 188 + 6
    implicitHeight: column.height
    contentHeight: column.height
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: SlimScrollBar {}
    onVisibleChanged: if (visible && !several) Qt.callLater(_reachChosen)

    PictureGroupsModel { id: pictures }
    PictureGrid { // for its measures
        id: measure
        visible: false
        width: view.width
        fills: view.fills
    }
    Column {
        id: column
        width: view.width
        spacing: 24

        Repeater {
            id: groups
            model: pictures.groups

            Item {
                id: group

                required property PictureGroup modelData
                readonly property int _across: Math.max(1, Math.floor(measure.width / measure.cellWidth))
                readonly property real _all: Math.ceil(modelData.count / _across) * measure.cellHeight
                readonly property real _passed: view.contentY - y - view._top // of the pictures, above the view
                readonly property bool _isInSight: _passed < _all && _passed + view._top > -view.height

                function reach(row) {
                    const top = y + Math.floor(row / _across) * measure.cellHeight
                    view._reach(row < _across ? top : top + view._top, top + view._top + measure.cellHeight)
                }

                width: column.width
                height: view._top + _all
                Component.onDestruction: contents.active = false // else the log tells of one that was only half made

                Loader { // one after the other, so that many groups hold up nothing
                    id: contents
                    anchors.fill: parent
                    asynchronous: true
                    sourceComponent: Item {
                        Row {
                            x: measure.gap
                            height: view._top
                            spacing: 10

                            TextLabel {
                                text: group.modelData.name
                                strong: true
                            }
                            TextLabel {
                                text: group.modelData.count
                                color: Theme.ink2
                            }
                        }
                        PictureGrid {
                            id: grid

                            readonly property real _place: Math.max(0, Math.min(group._passed, group._all - height))

                            function _follow() {
                                if (contentY !== _place)
                                    contentY = _place
                            }

                            y: view._top + _place
                            width: parent.width
                            height: Math.min(group._all, view.height)
                            interactive: false
                            highlightFollowsCurrentItem: false
                            reuseItems: false // what waits for its next use would ask a model that is gone
                            model: group._isInSight ? group.modelData : null
                            several: view.several
                            fills: view.fills
                            on_PlaceChanged: _follow()
                            onContentYChanged: _follow()
                            onActiveFocusChanged: if (activeFocus) group.reach(Math.max(0, currentIndex))
                            onCurrentIndexChanged: if (activeFocus) group.reach(Math.max(0, currentIndex))
                            onChosen: (index, itemId) => view.chosen(group.modelData.rowInList(index), itemId)
                            onHeld: (index, itemId) => view.held(group.modelData.rowInList(index), itemId)
                        }
                    }
                }
            }
        }
    }
}
