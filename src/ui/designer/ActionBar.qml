import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// One tile for each group of tools, and what acts on the whole view below.
Rectangle {
    id: bar

    required property DesignerPageModel page
    required property bool low // the window has little height

    readonly property bool _wide: size.value !== 1
    readonly property bool _paired: low || _wide // what acts on the view stands side by side
    readonly property int _tileHeight: {
        const whole = (height - 16) / (groups.count + (_paired ? 1 : 2)) // with it all of them are in sight
        return low && whole < 50 ? 56 : Math.min(low ? 56 : 66, whole)
    }

    implicitWidth: _wide ? 112 : low ? 96 : 80
    color: Theme.bar

    Setting { id: size; group: "Designer"; key: "uxActionBarSize" }

    Flickable {
        y: 4
        width: parent.width
        height: Theme.tilesInSight(views.y - 6, bar._tileHeight, groups.count)
        contentHeight: tools.height
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        T.ScrollBar.vertical: SlimScrollBar {}

        MouseArea { // gets what grey tiles do not take
            anchors.fill: tools
            onClicked: mouse => bar.page.explain(tools.childAt(mouse.x, mouse.y)?.entry.name ?? "")
        }
        Column {
            id: tools

            Repeater {
                id: groups
                model: bar.page.actions("groups")
                ActionTile {
                    required property var modelData
                    entry: modelData
                    width: bar.width
                    height: bar._tileHeight
                    textSize: bar._wide ? Theme.noteSize : Theme.labelSize
                    chosen: entry.checked
                    busy: entry.name === "capture" && bar.page.laser.isMeasuring
                }
            }
        }
    }
    Rectangle {
        x: 12
        anchors.bottom: views.top
        anchors.bottomMargin: 1
        width: parent.width - 24
        height: 1
        visible: views.height > 0
        color: Theme.between(Theme.bar, Theme.edge)
    }
    Grid {
        id: views
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 4
        width: parent.width
        columns: bar._paired ? 2 : 1

        Repeater {
            model: bar.page.actions("view")
            ActionTile {
                required property var modelData
                entry: modelData
                text: bar._paired ? Texts.of("Action_" + entry.name + "_Short") : entry.text
                checkable: entry.checkable
                checked: entry.checkable && entry.checked
                width: bar.width / views.columns
                height: bar._tileHeight
            }
        }
    }
}
