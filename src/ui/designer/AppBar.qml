import QtQuick
import Vardel.Ui

// Home and page selector on the left, the three designers in the middle, undo and redo on the right.
Rectangle {
    id: bar

    required property TemplatingPageModel page
    required property bool low

    implicitHeight: low ? 56 : 64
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
                height: bar.height
            }
        }
    }
    PageSelector {
        id: selector
        x: 164
        y: 4
        width: Math.min(implicitWidth, history.x - x - tabs.width - 16)
        height: parent.height - 8
        page: bar.page
    }
    SegmentTabs {
        id: tabs
        x: Math.max(selector.x + selector.width + 8, Math.min((parent.width - width) / 2, history.x - width - 8))
        anchors.verticalCenter: parent.verticalCenter
        model: [Texts.of("Designer_Templating"), Texts.of("Designer_Nesting"), Texts.of("Designer_Photos")]
        unavailable: [1, 2]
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
                height: bar.height
                checkable: entry.checkable
                checked: entry.checked
            }
        }
    }
}
