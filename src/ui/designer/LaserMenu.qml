import QtQuick
import Vardel.Ui

// The lasers in reach while none is connected, else what can be done with the connected one.
FlyoutMenu {
    id: menu

    required property DesignerPageModel page
    readonly property LaserModel laser: page.laser

    objectName: "menuLaser"
    title: Texts.of("Action_menuLaser")
    enabled: laser.isFound
    widestEntry: 420 // names of lasers are long

    Repeater {
        model: menu.wasOpened ? menu.laser.devices : []
        MenuEntry {
            required property int index
            required property var modelData

            objectName: "laser" + index
            text: modelData.name
            icon.name: modelData.icon
            onTriggered: menu.laser.connectTo(index)
        }
    }
    MenuEntry {
        objectName: "laserRename"
        visible: menu.laser.isConnected
        enabled: menu.laser.isConnected
        text: Texts.of("Laser_Rename").arg(menu.laser.state)
        icon.name: "drive_file_rename_outline"
        onTriggered: menu.page.showLaserDialog("RenameLaserDialog")
    }
    MenuEntry {
        objectName: "laserDisconnect"
        visible: menu.laser.isConnected
        enabled: menu.laser.isConnected
        text: Texts.of("Laser_Disconnect")
        icon.name: "link_off"
        onTriggered: menu.laser.disconnectDevice()
    }
}
