import QtQuick
import QtQuick.Controls.impl
import Vardel.Ui

// One of the program's own drawings (assets/icons) or a Material icon, by name.
Item {
    id: icon

    property string name
    property int size: 24
    property color color: Theme.ink
    readonly property bool own: Looks.hasIcon(name)

    implicitWidth: size
    implicitHeight: size

    Text {
        anchors.centerIn: parent
        text: icon.own ? "" : icon.name
        color: icon.color
        font.family: "Vardel Symbols"
        font.pixelSize: icon.size
    }
    IconImage {
        anchors.centerIn: parent
        visible: icon.own // newer versions of Qt go on showing the last source
        source: icon.own ? "qrc:/icons/" + icon.name + ".svg" : ""
        sourceSize: Qt.size(icon.size, icon.size)
        color: icon.color
    }
}
