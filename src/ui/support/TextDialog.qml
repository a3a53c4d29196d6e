import QtQuick
import Vardel.Ui

// One page that belongs to this version: the welcome, or what is new.
DialogCard {
    id: dialog

    required property string name

    title: Texts.of(name + "_Title")
    note: Texts.of("BuildNumberFormat").arg(Qt.application.version)
    cancelText: Texts.of("Button_Close")
    width: Math.min(760, room.width)

    HtmlPage {
        width: parent.width
        height: Math.min(implicitHeight, dialog.middleRoom)
        name: dialog.name
    }
}
