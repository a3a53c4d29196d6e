import QtQuick
import Vardel.Ui

// Some lasers have to be prepared by hand before they connect. Closes when the outcome is known.
DialogCard {
    id: dialog

    required property LaserModel laser

    title: Texts.of("Laser_Prepare")
    confirmText: laser.isPrepared ? "" : Texts.of("Laser_Continue")
    onConfirmed: laser.continueConnect()
    onCancelled: laser.cancelConnect()

    readonly property bool _isWanted: laser.preparation !== ""
    on_IsWantedChanged: if (!_isWanted) close()
    onOpened: if (!_isWanted) close()

    Row {
        width: parent.width
        spacing: 16

        BusyRing {
            visible: dialog.laser.isPrepared
            anchors.verticalCenter: parent.verticalCenter
        }
        TextLabel {
            width: parent.width - x
            text: dialog.laser.isPrepared ? Texts.of("Laser_Connecting") : dialog.laser.preparation
            wrapMode: Text.Wrap
            elide: Text.ElideNone
            color: Theme.ink2
        }
    }
}
