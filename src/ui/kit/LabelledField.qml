import QtQuick

// A label above a field and, when something is wrong with it, the reason below, in words.
FocusScope {
    id: labelled

    property string label
    property string error
    property Item field

    readonly property int _top: label ? 24 : 0

    implicitWidth: 200
    implicitHeight: _top + (field ? field.implicitHeight : 0) + (error ? reason.height + 4 : 0)

    TextLabel {
        id: caption
        y: 1
        width: parent.width
        visible: text !== ""
        text: labelled.label
        size: Theme.fieldSize
        strong: true
    }
    TextLabel {
        id: reason
        anchors.bottom: parent.bottom
        width: parent.width
        visible: text !== ""
        text: labelled.error
        size: Theme.fieldSize
        color: Theme.err
        wrapMode: Text.Wrap
    }
    Binding { target: labelled.field; property: "y"; value: labelled._top }
    Binding { target: labelled.field; property: "width"; value: labelled.width }
    Binding { target: labelled.field; property: "height"; value: labelled.height - labelled._top - (labelled.error ? reason.height + 4 : 0) }
}
