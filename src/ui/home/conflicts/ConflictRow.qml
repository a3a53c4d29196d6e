import QtQuick
import Vardel.Ui

// The header of a group, which folds it, or something that has two versions.
Item {
    id: row

    required property int index
    required property bool isHeader
    required property string text
    required property string note
    required property int count
    required property bool isFolded
    required property bool isDecided
    property bool chosen: false
    property bool current: false // reached by keyboard

    signal clicked

    objectName: (isHeader ? "conflicts:" : "conflict:") + text
    height: isHeader ? (index > 0 ? 52 : 44) : 56

    BaseButton {
        id: button
        anchors.fill: parent
        anchors.topMargin: row.isHeader ? row.height - 44 : 0
        focusPolicy: Qt.NoFocus
        Accessible.name: row.text + " " + row.note
        onClicked: row.clicked()

        background: Rectangle {
            radius: Theme.fieldRadius
            color: button.down ? Theme.press : row.chosen ? Theme.soft : button.hovered ? Theme.hover : "transparent"
            border.width: row.current ? 3 : 0
            border.color: Theme.accent
        }
    }
    Icon {
        anchors.verticalCenter: button.verticalCenter
        visible: row.isHeader
        name: row.isFolded ? "expand_more" : "expand_less"
        size: 22
    }
    TextLabel {
        x: row.isHeader ? 30 : 14
        y: row.isHeader ? button.y : 7
        width: row.width - x - 44
        height: row.isHeader ? 44 : 22
        text: row.text
        strong: row.isHeader || row.chosen
        color: row.chosen ? Theme.accentInk : Theme.ink
    }
    TextLabel {
        x: 14
        y: 28
        width: row.width - x - 44
        visible: !row.isHeader
        text: row.note
        size: Theme.fieldSize
        color: Theme.ink2
    }
    TextLabel {
        anchors.right: parent.right
        anchors.verticalCenter: button.verticalCenter
        visible: row.isHeader
        text: row.count
        size: Theme.noteSize
        color: Theme.ink2
    }
    Icon {
        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: button.verticalCenter
        visible: !row.isHeader && row.isDecided
        name: "check"
        size: 22
        color: Theme.ok
    }
    Rectangle {
        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: button.verticalCenter
        visible: !row.isHeader && !row.isDecided
        width: 10
        height: 10
        radius: 5
        color: Theme.warn
    }
}
