import QtQuick
import Vardel.Ui

// A person's initials; the same person has the same colour everywhere.
Rectangle {
    property string name

    implicitWidth: 32
    implicitHeight: 32
    radius: width / 2
    color: Looks.personColor(name)

    TextLabel {
        anchors.centerIn: parent
        text: Looks.initials(parent.name)
        size: Theme.labelSize
        font.weight: Font.Bold
        color: "white"
    }
}
