import QtQuick
import Vardel.Ui

// What the connected laser tells about itself.
Column {
    spacing: 8

    HardwareFacts { id: hardware }
    Row {
        height: 56
        spacing: 14

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 48
            height: 48
            radius: Theme.fieldRadius
            color: hardware.laser.isConnected ? Theme.okSoft : Theme.alt

            Icon {
                anchors.centerIn: parent
                name: hardware.laser.icon
                color: hardware.laser.isConnected ? Theme.ok : Theme.ink2
            }
        }
        Column {
            anchors.verticalCenter: parent.verticalCenter

            TextLabel {
                objectName: "laserName"
                text: hardware.laser.state
                strong: true
            }
            TextLabel {
                text: hardware.connection || Texts.of("Hardware_HowToConnect")
                size: Theme.fieldSize
                color: Theme.ink2
            }
        }
    }
    FactList { facts: hardware.facts }
    SettingLine {
        visible: hardware.laser.isConnected
        last: true
        text: Texts.of("Hardware_Calibration")
        note: !hardware.canReadCalibration ? Texts.of("Hardware_CalibrationByUsb")
            : isNaN(hardware.calibrationReadAt) ? ""
            : Texts.of("Hardware_CalibrationRead").arg(Qt.formatTime(hardware.calibrationReadAt, "hh:mm:ss"))

        PushButton {
            objectName: "readCalibration"
            icon.name: "refresh"
            enabled: hardware.canReadCalibration
            text: Texts.of("Hardware_ReadCalibration")
            onClicked: hardware.readCalibration()
        }
    }
}
