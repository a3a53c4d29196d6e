import QtQuick
import Vardel.Ui

// Leads through measuring three points: those that calibrate the page, or the ones that tell where the laser was moved
// to. A tap anywhere on it measures the next point.
Card {
    id: panel
    objectName: "laserPanel"

    required property TemplatingPageModel page
    required property real room // for its height; where there is little, only the step at hand shows
    required property DesignerTitleBar titleBar // lists the lasers in reach
    readonly property int step: page.laserPanel
    readonly property bool isMoving: step > TemplatingPageModel.Calibration
    // Between the two rounds the first one stays in sight, and the next point is the first again.
    readonly property int nextPoint: page.laserPoints % 3 + 1
    readonly property bool canMeasure: page.laser.isConnected

    visible: step !== TemplatingPageModel.NoPanel
    width: 440
    height: rows.height + 48

    Shield {
        anchors.fill: parent
        onClicked: if (panel.canMeasure) panel.page.measureLaserPoint()
    }
    Column {
        id: rows
        x: 24
        y: 24
        width: parent.width - 48
        spacing: 24

        Column {
            width: parent.width

            TextLabel {
                width: parent.width
                text: Texts.of(panel.isMoving ? "LaserPanel_Step" + (panel.step - 1) : "LaserPanel_Calibration")
                size: Theme.titleSize
                strong: true
            }
            TextLabel {
                width: parent.width
                visible: !panel.isMoving
                text: Texts.of("LaserPanel_CalibrationNote")
                size: Theme.noteSize
                color: Theme.ink2
            }
        }
        Column {
            width: parent.width
            visible: panel.isMoving

            Repeater {
                model: 3

                Item {
                    id: row
                    required property int index
                    readonly property int done: panel.step - TemplatingPageModel.BeforeMove - index // above 0

                    width: parent.width
                    height: 56
                    visible: panel.room > 450 || done === 0

                    Icon {
                        y: 8
                        name: row.done > 0 ? "check_circle" : row.done === 0 ? "radio_button_checked" : "radio_button_unchecked"
                        size: 28
                        color: row.done < 0 ? Theme.off : Theme.accentInk
                    }
                    TextLabel {
                        x: 42
                        width: parent.width - x
                        text: Texts.of("LaserPanel_Step" + (row.index + 1))
                        strong: true
                        color: row.done === 0 ? Theme.accentInk : Theme.ink2
                    }
                    TextLabel {
                        x: 42
                        y: 22
                        width: parent.width - x
                        text: Texts.of("LaserPanel_Step" + (row.index + 1) + "Note")
                        size: Theme.noteSize
                        color: row.done === 0 ? Theme.ink : Theme.ink2
                    }
                }
            }
        }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter

            Repeater {
                model: 3

                Row {
                    id: marker
                    required property int index
                    readonly property int ahead: panel.page.laserPoints - index // above 0: measured; 0: the next one

                    Rectangle {
                        visible: marker.index > 0
                        y: 35
                        width: 32
                        height: 3
                        color: marker.ahead >= 0 ? Theme.accent : Theme.line
                    }
                    Rectangle {
                        objectName: "laserPoint" + (marker.index + 1)
                        readonly property bool isMeasured: marker.ahead > 0
                        width: 72
                        height: 72
                        radius: 36
                        color: isMeasured ? Theme.fill : "transparent"
                        border.width: isMeasured ? 0 : 3
                        border.color: marker.ahead === 0 ? Theme.accent : Theme.line

                        TextLabel {
                            anchors.centerIn: parent
                            text: marker.index + 1
                            size: Theme.pageTitleSize
                            strong: true
                            color: marker.ahead > 0 ? Theme.inkFill : marker.ahead === 0 ? Theme.accentInk : Theme.off
                        }
                    }
                }
            }
        }
        Column {
            width: parent.width
            spacing: 8

            PushButton {
                objectName: "laserMeasure"
                width: parent.width
                height: 56
                kind: PushButton.Primary
                enabled: panel.canMeasure || panel.titleBar.canOpenLaser
                icon.name: "laser"
                text: panel.canMeasure ? Texts.of("LaserPanel_Measure").arg(panel.nextPoint) : Texts.of("LaserPanel_Connect")
                onClicked: panel.canMeasure ? panel.page.measureLaserPoint() : panel.titleBar.openLaser()
            }
            PushButton {
                objectName: "drawByHand"
                width: parent.width
                visible: !panel.isMoving
                icon.name: "design_services"
                text: Texts.of("LaserPanel_ByHand")
                onClicked: panel.page.drawByHand()
            }
        }
    }
}
