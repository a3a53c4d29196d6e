import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What two versions say, line by line. Lines in which they differ stand out.
Item {
    id: table

    property var facts: []
    readonly property bool longNames: facts.some(fact => fact.name.length > 14)
    readonly property int localX: longNames ? Math.round(width / 3) : 120
    readonly property int cloudX: localX + Math.round((width - localX) * 0.445)
    readonly property int wantedHeight: 39 + list.contentHeight

    TextLabel { x: table.localX; height: 39; text: Texts.of("Conflicts_ThisComputer"); size: Theme.fieldSize; strong: true; color: Theme.ink2 }
    TextLabel { x: table.cloudX; height: 39; text: Texts.of("Conflicts_Cloud"); size: Theme.fieldSize; strong: true; color: Theme.ink2 }

    ListView {
        id: list
        objectName: "conflictFacts"
        anchors.fill: parent
        anchors.topMargin: 39
        model: table.facts
        clip: true
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}

        delegate: Rectangle {
            id: fact

            required property var modelData
            readonly property bool differs: modelData.differs

            objectName: "fact:" + modelData.name
            width: ListView.view.width
            height: Math.max(40, name.implicitHeight + 18, local.implicitHeight + 18, cloud.implicitHeight + 18)
            radius: 6
            color: differs ? Theme.warnSoft : "transparent"

            TextLabel {
                id: name
                x: 12
                width: table.localX - 20
                height: parent.height
                text: fact.modelData.name
                color: Theme.ink2
                wrapMode: Text.Wrap
                maximumLineCount: 3
            }
            TextLabel {
                id: local
                x: table.localX
                width: table.cloudX - x - 12
                height: parent.height
                text: fact.modelData.local || "–"
                strong: fact.differs
                wrapMode: Text.Wrap
                maximumLineCount: 4
            }
            TextLabel {
                id: cloud
                x: table.cloudX
                width: parent.width - x - 12
                height: parent.height
                text: fact.modelData.cloud || "–"
                strong: fact.differs
                wrapMode: Text.Wrap
                maximumLineCount: 4
            }
        }
    }
}
