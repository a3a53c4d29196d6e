import QtQuick
import Vardel.Ui

// Home and a selector of pages on the left, the three designers in the middle, undo and redo on the right. On an upright
// tablet the designers have a row of their own.
Rectangle {
    id: bar

    required property DesignerPageModel page
    required property bool low
    property alias selector: place.data // fills its place

    readonly property bool _upright: width < 850
    readonly property real _row: low ? 56 : 64
    readonly property real _historyX: width - 8 - 3 * 72 // the widest one's: the tabs stay where they are in all designers

    implicitHeight: _upright ? _row + 52 : _row
    color: Theme.bar

    Row {
        x: 8
        height: parent.height

        Repeater {
            model: bar.page.actions("start")
            ActionTile {
                required property var modelData
                entry: modelData
                width: 72
                height: bar._row
            }
        }
    }
    Item {
        id: place
        x: 164
        y: 4
        width: Math.min(272, bar._historyX - x - (bar._upright ? 8 : tabs.width + 16))
        height: bar._row - 8
    }
    MouseArea { // gets what a grey tab does not take
        anchors.fill: tabs
        onClicked: mouse => {
            if (tabs.childAt(mouse.x, mouse.y)?.enabled === false)
                bar.page.toasts.info(Texts.of("Designer_Nesting"), Texts.of("Designer_NoNesting"))
        }
    }
    SegmentTabs {
        id: tabs
        onBar: true
        width: bar._upright ? parent.width - 16 : bar.width < 1000 ? 320 : implicitWidth
        x: bar._upright ? 8 : Math.max(place.x + place.width + 8, Math.min((parent.width - width) / 2, bar._historyX - width - 8))
        y: bar._upright ? bar._row : (bar._row - height) / 2
        model: [Texts.of("Designer_Templating"), Texts.of("Designer_Nesting"), Texts.of("Designer_Photos")]
        currentIndex: bar.page.tab
        unavailable: bar.page.mayNest ? [] : [1]
        onChosen: index => {
            if (!bar.page.showDesigner(index)) // the job is not open yet
                currentIndex = Qt.binding(() => bar.page.tab)
        }
    }
    Row {
        id: history
        anchors.right: parent.right
        anchors.rightMargin: 8
        height: parent.height

        Repeater {
            model: bar.page.actions("history")
            ActionTile {
                required property var modelData
                entry: modelData
                width: 72
                height: bar._row
                checkable: entry.checkable
                checked: entry.checked
            }
        }
    }
}
