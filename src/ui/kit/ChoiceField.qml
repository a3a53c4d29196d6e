import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// One of a list: label above, the reason below when the choice is wrong. With `colorRole` each entry shows its
// edge style's colour.
LabelledField {
    id: field

    property alias model: combo.model
    property alias textRole: combo.textRole
    property alias valueRole: combo.valueRole
    property alias currentIndex: combo.currentIndex
    property alias currentText: combo.currentText
    property alias currentValue: combo.currentValue
    property alias count: combo.count
    property alias combo: combo
    property string placeholder
    property string colorRole
    property string icon
    property bool strong: false

    signal activated(int index) // by the user

    function indexOfValue(value) { return combo.indexOfValue(value) }

    field: T.ComboBox {
        id: combo

        readonly property var _color: field.colorRole && currentIndex >= 0 && count ? valueAt(currentIndex, field.colorRole) : undefined

        function _return(event) { // of use in the open list only
            event.accepted = !popup.visible
            if (event.accepted && !event.isAutoRepeat)
                Looks.pressReturnAround(combo)
        }
        function valueAt(index, role) {
            const entry = model.length ? model[index] : model.get ? model.get(index) : delegateModel.items.get(index).model
            return entry?.[role]
        }

        parent: field
        focus: true
        hoverEnabled: Theme.hasMouse
        implicitHeight: 48
        Accessible.name: field.label
        onActivated: index => field.activated(index)
        Keys.onReturnPressed: event => _return(event)
        Keys.onEnterPressed: event => _return(event)

        background: FieldFrame {
            open: combo.down
            wrong: field.error !== ""
            color: !combo.enabled ? Theme.alt : combo.pressed ? Theme.press : Theme.panel

            FocusRing { shown: combo.visualFocus }
        }
        contentItem: Item {
            Swatch {
                id: swatch
                x: 12
                anchors.verticalCenter: parent.verticalCenter
                visible: combo._color !== undefined
                stored: combo._color ?? "transparent"
            }
            Icon {
                x: 12
                anchors.verticalCenter: parent.verticalCenter
                name: field.icon
                size: 22
                color: combo.enabled ? Theme.ink2 : Theme.off
            }
            TextLabel {
                x: field.icon ? 44 : swatch.visible ? 38 : 12
                width: parent.width - x - 40
                height: parent.height
                text: combo.displayText || field.placeholder
                strong: field.strong
                color: !combo.enabled ? Theme.off : combo.displayText ? Theme.ink : Theme.ink2
            }
        }
        indicator: Icon {
            x: combo.width - width - 10
            y: (combo.height - height) / 2
            name: combo.down ? "expand_less" : "expand_more"
            color: combo.enabled ? Theme.ink2 : Theme.off
        }
        delegate: T.ItemDelegate {
            id: choice

            required property int index
            required property var model
            readonly property bool current: combo.currentIndex === index && text !== "" // an empty one stands for no choice
            readonly property var _color: field.colorRole ? model[field.colorRole] ?? model.modelData?.[field.colorRole] : undefined

            width: ListView.view.width - (combo.count > 8 ? 10 : 0) // beside the scroll bar
            height: 48
            text: combo.textRole ? model[combo.textRole] ?? model.modelData?.[combo.textRole] ?? "" : model.modelData
            highlighted: combo.highlightedIndex === index
            hoverEnabled: Theme.hasMouse

            background: Rectangle {
                radius: Theme.fieldRadius
                color: choice.down ? Theme.press : choice.current ? Theme.soft : choice.highlighted ? Theme.hover : "transparent"
                border.width: choice.current && choice.highlighted ? 1 : 0
                border.color: Theme.accent
            }
            contentItem: Item {
                Swatch {
                    x: 12
                    anchors.verticalCenter: parent.verticalCenter
                    visible: choice._color !== undefined
                    stored: choice._color ?? "transparent"
                }
                TextLabel {
                    x: choice._color !== undefined ? 38 : 12
                    width: parent.width - x - 36
                    height: parent.height
                    text: choice.text || field.placeholder
                    strong: choice.current
                    color: choice.current ? Theme.accentInk : choice.text ? Theme.ink : Theme.ink2
                }
                Icon {
                    anchors.right: parent.right
                    anchors.rightMargin: 8
                    anchors.verticalCenter: parent.verticalCenter
                    name: choice.current ? "check" : ""
                    color: Theme.accentInk
                }
            }
        }
        // Qt trips over the list of a field that is taken away half made, so it comes last.
        Component.onCompleted: popup = opened.createObject(combo)
        // A screen reader asks about entries that go, which ends the program once the field is half gone.
        Component.onDestruction: if (popup) popup.contentItem.model = null

        Component {
            id: opened

            T.Popup {
                y: combo.height + 8
                width: combo.width
                height: Math.min(list.contentHeight, 8 * 48) + 12
                margins: 8
                padding: 6
                dim: true
                closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
                T.Overlay.modeless: Shade {}
                background: Card {}
                enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.menuFade } }
                contentItem: ListView {
                    id: list
                    model: combo.delegateModel
                    currentIndex: combo.highlightedIndex
                    boundsBehavior: Flickable.StopAtBounds
                    clip: true
                    T.ScrollBar.vertical: SlimScrollBar {}
                }
            }
        }
    }
}
