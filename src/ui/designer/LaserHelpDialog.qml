import QtQuick
import Vardel.Ui

// What may help when a laser did not connect.
DialogCard {
    id: dialog

    required property LaserModel laser

    title: Texts.of("Laser_NotConnected")
    cancelText: ""
    confirmText: Texts.of("Button_OK")
    width: Math.min(560, room.width)
    onConfirmed: laser.forgetFailure()
    onCancelled: laser.forgetFailure()

    readonly property bool _isWanted: laser.hasFailed
    on_IsWantedChanged: if (!_isWanted) close()
    onOpened: if (!_isWanted) close()

    Column {
        width: parent.width
        spacing: 12

        TextLabel {
            width: parent.width
            text: dialog.laser.failedName
            color: Theme.ink2
        }
        Repeater {
            model: dialog.laser.failureHints

            Item {
                id: hint

                required property int index
                required property string modelData

                width: parent.width
                height: words.height

                TextLabel {
                    text: hint.index + 1
                    strong: true
                    color: Theme.accentInk
                }
                TextLabel {
                    id: words
                    x: 28
                    width: parent.width - x
                    text: hint.modelData
                    wrapMode: Text.Wrap
                    elide: Text.ElideNone
                }
            }
        }
    }
}
