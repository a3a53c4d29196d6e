import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What comes in or is in use, each with the edge style that it takes. With less height than all rows need it scrolls.
Item {
    id: list

    property var model // a StyleMap
    property var choices: model?.choices ?? []
    property bool keeps: false // a style may stay as it is
    property string leftOut // shown in place of a style; with it, each row has a box to tick
    property string heading // of what comes in

    readonly property int _left: leftOut ? 60 : 0
    readonly property int _fieldWidth: 320
    readonly property int _rim: 8 // for focus rings

    implicitHeight: head.height + 54 * rows.count

    component Line: Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.line
    }

    Item {
        id: head
        width: list.width
        height: visible ? 30 : 0
        visible: list.heading !== ""

        Repeater {
            model: [[0, list.leftOut ? Texts.of("StyleMap_Use") : ""], [list._left, list.heading], [list.width - list._fieldWidth, Texts.of("StyleMap_Style")]]
            TextLabel {
                required property var modelData
                x: modelData[0]
                height: 26
                text: modelData[1]
                size: Theme.fieldSize
                strong: true
                color: Theme.ink2
            }
        }
        Line {}
    }
    ListView { // makes only the rows in sight
        id: rows
        x: -list._rim
        y: head.height
        width: list.width + 26
        height: list.height - y
        model: list.model
        interactive: contentHeight > height
        keyNavigationEnabled: false
        clip: interactive
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar { visible: rows.interactive }

        delegate: Loader { // one after the other
            id: row

            required property int index
            required property var model

            width: list.width + list._rim
            height: 54
            asynchronous: true
            onActiveFocusChanged: if (activeFocus) rows.positionViewAtIndex(index, ListView.Contain)
            sourceComponent: Item {
                Item {
                    x: list._rim
                    width: list.width
                    height: parent.height

                    TickBox {
                        objectName: "uses" + row.index
                        anchors.verticalCenter: parent.verticalCenter
                        width: 48
                        visible: list.leftOut !== ""
                        checked: row.model.included
                        Accessible.name: row.model.name
                        onToggled: row.model.included = checked
                    }
                    Swatch {
                        x: list._left
                        anchors.verticalCenter: parent.verticalCenter
                        stored: row.model.color
                    }
                    TextLabel {
                        x: list._left + 26
                        width: arrow.x - x - 12
                        height: parent.height
                        text: row.model.name
                    }
                    Icon {
                        id: arrow
                        x: choice.x - 40
                        anchors.verticalCenter: parent.verticalCenter
                        name: list.heading ? "" : "arrow_forward"
                        color: Theme.ink2
                    }
                    ChoiceField {
                        id: choice

                        readonly property var offered: list.keeps
                            ? [{ id: row.model.styleOf, name: Texts.of("ReplaceStyles_Keep") }].concat(list.choices.filter(style => style.id !== row.model.styleOf))
                            : list.choices

                        objectName: "styleFor" + row.model.styleOf
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        width: list._fieldWidth
                        height: 44
                        enabled: row.model.included && offered.length > 0
                        model: offered
                        textRole: "name"
                        valueRole: "id"
                        colorRole: "color"
                        currentIndex: row.model.included ? offered.findIndex(style => style.id === row.model.styleId) : -1
                        placeholder: row.model.included ? row.model.styleName : list.leftOut
                        onActivated: row.model.styleId = currentValue
                    }
                    Line {}
                }
            }
        }
    }
}
