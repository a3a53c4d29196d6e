import QtQuick
import Vardel.Ui

// The menus of a designer, the job's title, work that goes on, and whether all is saved and a laser connected.
TitleBar {
    id: bar

    required property DesignerPageModel page
    property alias actionMenus: menuRow.menus
    readonly property bool canOpenLaser: page.laser.isRadioOff || _laserMenu >= 0
    readonly property int _laserMenu: Array.from(menuRow.menus).findIndex(menu => menu.objectName === "menuLaser" && menu.enabled)

    // The lasers in reach, or what can be done with the connected one
    function openLaser() {
        page.laser.isRadioOff ? page.showBluetoothSettings() : menuRow.open(_laserMenu)
    }

    title: page.jobTitle
    menus: TitleMenus { id: menuRow }
    notes: [
        Item {
            objectName: "workState"
            visible: bar.page.work.isShown
            width: row.width + 24
            height: bar.height
            Accessible.role: Accessible.ProgressBar
            Accessible.name: Texts.of("Page_Working")

            Row {
                id: row
                x: 12
                anchors.verticalCenter: parent.verticalCenter
                spacing: 8

                BusyRing {
                    visible: !bar.page.work.percent
                    size: 20
                    color: Theme.titleInk2
                }
                ProgressTrack {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: bar.page.work.percent > 0
                    width: 72
                    height: 6
                    color: Theme.titleHi
                    value: bar.page.work.percent / 100
                }
                TextLabel {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: bar.page.work.percent > 0
                    width: 36
                    text: bar.page.work.percent + "%"
                    size: Theme.fieldSize
                    color: Theme.titleInk
                }
            }
        },
        TitleNote {
            objectName: "saveState"
            enabled: false
            isUrgent: !bar.page.isSaved
            text: Texts.of(bar.page.isSaved ? "Page_Saved" : "Page_NotSaved")
            icon.name: bar.page.isSaved ? "check_circle" : "error"
            iconColor: bar.page.isSaved ? Theme.titleInk2 : Theme.titleWarn
        },
        TitleNote {
            objectName: "laserState"
            enabled: bar.canOpenLaser
            text: bar.page.laser.state
            icon.name: bar.page.laser.icon
            iconColor: bar.page.laser.isConnected ? Theme.titleOk : Theme.titleInk2
            onClicked: bar.openLaser()
        }
    ]
}
