import QtQuick
import Vardel.Ui

// A size of the tool in use, set with a slider, and its colour if it has one. Picking a colour closes the flyout.
ValueField {
    id: field

    required property var settings // of the command
    required property string sizeKey
    property string colorKey
    required property int from
    required property int to
    property string unit
    property Component preview // of both

    readonly property int _size: settings[sizeKey]
    readonly property color _color: colorKey ? settings[colorKey] : "transparent"
    readonly property real _light: 0.3 * _color.r + 0.59 * _color.g + 0.11 * _color.b

    objectName: sizeKey
    width: colorKey ? 172 : 124
    text: _size + unit
    icon.name: "expand_more"
    open: flyout.visible
    onClicked: flyout.openBelow(field)

    Rectangle {
        x: parent.width - 68
        anchors.verticalCenter: parent.verticalCenter
        visible: field.colorKey
        width: 28
        height: 28
        radius: 6
        color: field._color
        border.color: Theme.edge
    }
    Flyout {
        id: flyout
        parent: field
        padding: 16
        contentWidth: 280
        contentHeight: contents.height

        Column {
            id: contents
            width: parent.width
            spacing: 8

            TextLabel {
                text: field.caption
                size: Theme.nameSize
                strong: true
            }
            ColorPicker {
                id: colors
                visible: field.colorKey
                anchors.horizontalCenter: parent.horizontalCenter
                onPicked: color => {
                    flyout.close()
                    field.settings[field.colorKey] = color
                }
                Binding { target: colors; property: "selected"; value: field._color }
            }
            Row {
                ValueSlider {
                    objectName: field.sizeKey + "Slider"
                    width: contents.width - amount.width
                    from: field.from
                    to: field.to
                    stepSize: to > 100 ? 10 : 1
                    value: field._size
                    onMoved: field.settings[field.sizeKey] = value
                }
                TextLabel {
                    id: amount
                    width: 64
                    height: parent.height
                    horizontalAlignment: Text.AlignRight
                    text: field.text
                    strong: true
                }
            }
            Rectangle { // from which the sample stands out in both themes
                anchors.horizontalCenter: parent.horizontalCenter
                visible: field.preview
                width: Math.max(160, sample.width + 24)
                height: 56
                radius: Theme.fieldRadius
                color: Theme.dark && field._light < 0.35 ? Theme.titleInk
                     : !Theme.dark && field._light > 0.7 ? Theme.title : "transparent"

                Loader {
                    id: sample
                    anchors.centerIn: parent
                    active: flyout.visible // Qt 6.4 now and then crashes on a shape that is shown a second time
                    sourceComponent: field.preview
                }
            }
        }
    }
}
